/*
 * Sends the user to the page where a provider asks for permission. Opening the dialog loads the
 * configuration of the integrations; the connect button takes the provider's permission keys from
 * it, exchanges them for an address at the service, and moves the window there. If no usable
 * address comes out of this, a toast appears and the dialog stays open for another try.
 */
import { useEffect, useState } from 'react';
import { useIntegrationAuthUrl, useIntegrationsConfig } from '~/foundation/api/integrationsApi';
import { safeHref } from '~/foundation/format/safeHref';
import { HttpError } from '~/foundation/http/httpError';
import { useLanguage } from '~/foundation/shell/language';
import { AppModal } from '~/foundation/ui/controls/AppModal';
import { PrimaryButton } from '~/foundation/ui/controls/PrimaryButton';
import { GoogleIcon } from '~/foundation/ui/icons/GoogleIcon';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import styles from './ConnectIntegrationModal.module.css';

/**
 * An unlisted provider gets an empty name in the texts below.
 */
const NAMES: Partial<Record<string, string>> = { google: 'Google Drive' };

interface ConnectIntegrationModalProps {
  isOpen: boolean;
  onClose: () => void;
  provider: string;
}

/** Shows the dialog that leads to the provider's page, where the user allows the service to read their files. */
export function ConnectIntegrationModal({ isOpen, onClose, provider }: ConnectIntegrationModalProps) {
  const { t } = useLanguage();
  const { data: config, mutate: loadConfig, isLoading } = useIntegrationsConfig();
  const { mutate: requestAddress } = useIntegrationAuthUrl();
  const [isLeaving, setIsLeaving] = useState(false);
  const name = NAMES[provider] ?? '';

  // The dialog stays mounted while it is closed, so loading depends on `isOpen`: each opening
  // fetches the permissions anew.
  useEffect(() => {
    if (isOpen) loadConfig();
  }, [isOpen, loadConfig]);

  // Resolves with a string only if the window may go there. The other results are the service's
  // error, or undefined if the configuration hasn't arrived or lacks the provider. An empty list
  // of permissions still counts as found and is sent as an empty array.
  async function findAddress(): Promise<string | HttpError | undefined> {
    const scopes = config?.find((entry) => entry.provider === provider)?.scopes;
    if (!scopes) return undefined;
    const answer = await requestAddress({ provider, scopeKeys: scopes.map(({ key }) => key) });
    // The address comes from outside and would be run if it began with `javascript:`, so only what
    // `safeHref` lets through is returned.
    return answer instanceof HttpError ? answer : safeHref(answer.url);
  }

  async function connect() {
    setIsLeaving(true);
    const address = await findAddress();
    if (typeof address === 'string') {
      window.location.assign(address);
      // `isLeaving` stays true on purpose: the button keeps its loading state until the browser
      // has left the page.
      return;
    }
    setIsLeaving(false);
    // `address` is an `HttpError` or undefined here; for undefined the toast shows the general
    // text.
    toastFailure(address, 'common:error');
  }

  return (
    <AppModal
      isOpen={isOpen}
      onClose={onClose}
      size="md"
      isSheet
      borderRadius="24px"
      title={t('chat:connect_integration_title', { provider: name })}
      titleAlign="center"
      body={
        <div className={styles.body}>
          {provider === 'google' && <GoogleIcon size="40px" />}
          <p>{t('chat:connect_integration_desc', { provider: name })}</p>
        </div>
      }
      footerText={
        <>
          <PrimaryButton variant="outline" color="var(--textColorDefault)" w="auto" flex="auto" onClick={onClose}>
            {t('chat:cancel')}
          </PrimaryButton>
          <PrimaryButton
            bg="var(--brand500)"
            color="var(--white01)"
            w="auto"
            flex="auto"
            loading={isLoading || isLeaving}
            dataTestId="integration_connect"
            onClick={connect}
          >
            {t('profile:connect')}
          </PrimaryButton>
        </>
      }
    />
  );
}
