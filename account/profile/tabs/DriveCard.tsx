// Connects the account with the user's files at Google or Yandex. The user gives the permission on the provider's page.
import { Loader } from '@mantine/core';
import { useCallback, useEffect, useState } from 'react';
import {
  type IntegrationConfig,
  type IntegrationStatus,
  useDisconnectIntegration,
  useIntegrationAuthUrl,
  useIntegrationsConfig,
  useIntegrationsStatus,
} from '~/foundation/api/integrationsApi';
import { safeHref } from '~/foundation/format/safeHref';
import { errorMessageOf, HttpError } from '~/foundation/http/httpError';
import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { GoogleIcon } from '~/foundation/ui/icons/GoogleIcon';
import { YandexIcon } from '~/foundation/ui/icons/YandexIcon';
import { useBackOnline } from '~/foundation/ui/lateParts/missingParts';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { SwitchRow } from '~/settings/SettingRow';
import styles from './DriveCard.module.css';

/**
 * `offered` decides which drives are listed, and `connected` is matched to it by `provider`. A
 * connection whose provider isn't offered is therefore not shown.
 */
interface Drives {
  offered: IntegrationConfig[];
  connected: IntegrationStatus[];
}

/**
 * Turns an answer that isn't an array into an empty list, because the rendering calls `map` and
 * `find` on the results.
 */
const arrayOrEmpty = <Item,>(answer: Item[]): Item[] => (Array.isArray(answer) ? answer : []);

/** Lets the user connect and disconnect their cloud drives. */
export default function DriveCard() {
  const { t } = useLanguage();
  const { mutate: loadConfig } = useIntegrationsConfig();
  const { mutate: loadStatus } = useIntegrationsStatus();
  const authorization = useIntegrationAuthUrl();
  const disconnection = useDisconnectIntegration();
  // Undefined until the first answers arrive, then either both lists or 'failed'.
  const [drives, setDrives] = useState<Drives | 'failed'>();
  // Shared by all drives, so a request for one puts the buttons of the others into the loading
  // state too.
  const isBusy = authorization.isLoading || disconnection.isLoading;

  // Loads both lists in parallel. Errors come back as values, so each answer is checked, and one
  // failure is enough to fail the whole card. `useCallback` matters here, because the effect below
  // runs again whenever this function changes.
  const load = useCallback(() => {
    Promise.all([loadConfig(), loadStatus()]).then(([config, status]) => {
      if (config instanceof HttpError || status instanceof HttpError) setDrives('failed');
      else setDrives({ offered: arrayOrEmpty(config), connected: arrayOrEmpty(status) });
    });
  }, [loadConfig, loadStatus]);
  useEffect(load, [load]);
  // The condition holds only after a failed load, not during the first load or once the lists are
  // there.
  useBackOnline(load, drives === 'failed');

  if (!drives) return <Loader className={styles.loader} />;
  if (drives === 'failed') return <p className={styles.failure}>Failed to load settings.</p>;
  const { offered, connected } = drives;

  /**
   * Opens the provider's page with only the first permission. Features that need more permissions ask for them later.
   */
  async function connect({ provider, scopes }: IntegrationConfig) {
    // Several keys can share one scope, so this takes each key whose scope equals the first one's.
    // With a and b on scope x and c on scope y, the result is a and b. An empty list gives no
    // keys.
    const scopeKeys = scopes.filter(({ scope }) => scope === scopes[0]?.scope).map(({ key }) => key);
    const answer = await authorization.mutate({ provider, scopeKeys });
    // Undefined after a failed request, and also falsy if `safeHref` yields no usable address;
    // both cases end in the error message instead of leaving the page.
    const address = answer instanceof HttpError ? undefined : safeHref(answer.url);
    if (address) window.location.assign(address);
    else toasts.errorToast(errorMessageOf(answer) ?? 'Failed to generate auth URL');
  }

  async function disconnect(provider: string) {
    const answer = await disconnection.mutate(provider);
    if (answer instanceof HttpError) {
      toasts.errorToast(errorMessageOf(answer) ?? 'Failed to disconnect');
      return;
    }
    // The disconnection has already succeeded here, so a failed status request must not undo it on
    // screen. In that case the drive is removed from the known list: with google and yandex
    // connected, disconnecting google leaves yandex.
    const status = await loadStatus();
    const others = connected.filter((drive) => drive.provider !== provider);
    setDrives({ offered, connected: status instanceof HttpError ? others : arrayOrEmpty(status) });
    toasts.successToast(t('profile:disconnect_success'));
  }

  return (
    <section className={styles.card}>
      <h2>{t('profile:integrations')}</h2>
      {offered.map((drive) => {
        const { provider, title, scopes } = drive;
        // Undefined for a drive that isn't connected, which then gets the connect button. A
        // connected one gets the disconnect button and a switch for each permission; the switches
        // are disabled and only show what was granted.
        const connection = connected.find((status) => status.provider === provider);
        const Icon = provider === 'google' ? GoogleIcon : YandexIcon;
        return (
          <div key={provider} className={styles.drive}>
            <div className={styles.head}>
              <Icon size="24px" />
              <div>
                <b>{title}</b>
                {connection && (
                  <small className={styles.account}>
                    {t('profile:connected_as')} {connection.email}
                  </small>
                )}
              </div>
              {!connection && (
                <AppButton
                  aria-label={`${t('profile:connect')}: ${title}`}
                  loading={isBusy}
                  onClick={() => connect(drive)}
                >
                  {t('profile:connect')}
                </AppButton>
              )}
            </div>
            {connection && (
              <>
                {scopes.map((scope) => (
                  <SwitchRow
                    key={scope.key}
                    title={scope.title ?? scope.key}
                    help={scope.description ?? ''}
                    isOn={connection.scopes.includes(scope.scope)}
                    isDisabled
                    onChange={() => {}}
                  />
                ))}
                <AppButton className={styles.disconnect} h={48} loading={isBusy} onClick={() => disconnect(provider)}>
                  {t('profile:disconnect_all')}
                </AppButton>
              </>
            )}
          </div>
        );
      })}
    </section>
  );
}
