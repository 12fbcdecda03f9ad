/*
 * Lets the user type an amount of money and shows at once how many tokens it buys. The typed text
 * is the only state: the amount, the token text and whether the form can be sent are derived from
 * it on each render. Sending hands the amount and the token text to the caller, which starts the
 * payment and reports back through `isLoading`. In the web app nothing can be sent, and a link to
 * the site appears instead.
 */
import { useState } from 'react';
import { linkColor } from '~/account/payment/linkColor';
import { appConfig } from '~/foundation/config/appConfig';
import { CHAT_ROUTE } from '~/foundation/config/appConstants';
import { isMobileDevice } from '~/foundation/config/platformInfo';
import { useAppType } from '~/foundation/shell/appType';
import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { AppInput } from '~/foundation/ui/controls/AppInput';
import styles from './AssistantTokensModal.module.css';
import { capPaymentAmount, formatTokens, isValidPaymentAmount } from './tokenAmount';

interface TokenAmountStepProps {
  /** How many tokens the user gets for one unit of money. */
  coefficient?: number;
  isLoading: boolean;
  /**
   * Gets the tokens as the formatted text that the user has just seen, so that the payment step
   * can repeat it unchanged.
   */
  onSubmit: (amount: number, tokens: string) => void;
}

/** Asks how much money the user wants to spend on tokens. */
export function TokenAmountStep({ coefficient, isLoading, onSubmit }: TokenAmountStepProps) {
  const { t } = useLanguage();
  const { appType } = useAppType();
  // Kept as text, so that the user can empty the field while typing. `Number('')` is 0, so an
  // empty field counts as an amount of 0.
  const [typed, setTyped] = useState('1000');
  const amount = Number(typed);
  const tokens = formatTokens(amount, coefficient);
  const isPaidOnSite = appType === 'webapp';
  // Guards the Enter key as well as the button. Enter calls `onSubmit` directly, so without this
  // check it could start a second payment while the first one is loading.
  const isDisabled = isPaidOnSite || isLoading || !isValidPaymentAmount(amount);

  return (
    <>
      <p className={styles.limits}>{t('common:min_and_max_sum')}</p>
      <AppInput
        data-autofocus={!isMobileDevice() || undefined}
        className={styles.amount}
        type="number"
        inputMode="numeric"
        aria-label={t('common:amount')}
        placeholder={t('common:amount')}
        value={typed}
        onFocus={({ target }) => target.select()}
        onChange={({ target }) => setTyped(capPaymentAmount(target.value))}
        onKeyDown={({ key, shiftKey }) => key === 'Enter' && !shiftKey && !isDisabled && onSubmit(amount, tokens)}
      />
      <p>{t('common:amount_tokens', { value: tokens })}</p>
      {isPaidOnSite && (
        <small>
          {t('common:can_pay')}{' '}
          <a
            className={styles.site}
            style={{ color: linkColor }}
            href={`${appConfig.SITE_URL}${CHAT_ROUTE}/`}
            target="_blank"
            rel="noopener"
          >
            {appConfig.SITE_URL.replace(/^https?:\/\//, '')}
          </a>
        </small>
      )}
      <AppButton loading={isLoading} isDisabled={isDisabled} onClick={() => onSubmit(amount, tokens)}>
        {t('common:add')}
      </AppButton>
    </>
  );
}
