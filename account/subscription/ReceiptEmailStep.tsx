import { useForm } from 'react-hook-form';
import { emailRules } from '~/account/auth/authRules';
import { appConfig } from '~/foundation/config/appConfig';
import { useLanguage } from '~/foundation/shell/language';
import { AppInput } from '~/foundation/ui/controls/AppInput';
import { FormErrorText } from '~/foundation/ui/controls/FormErrorText';
import { PrimaryButton } from '~/foundation/ui/controls/PrimaryButton';
import { TouchTooltip } from '~/foundation/ui/controls/TouchTooltip';
import { Markup } from '~/foundation/ui/Markup';
import styles from './ReceiptEmailStep.module.css';

const MIN_EMAIL_LENGTH = 5;

interface ReceiptEmailStepProps {
  /** The e-mail address for the receipt. Until the user enters one, the value is `SUPPORT_EMAIL`. */
  email: string;
  isBusy: boolean;
  onSubmit: (email: string) => void;
}

/**
 * Asks for an e-mail address for the receipt, because the user's account has none. Users who pay in roubles can skip
 * this step if `SUPPORT_EMAIL` is set. The receipt is then sent to that address.
 */
export function ReceiptEmailStep({ email, isBusy, onSubmit }: ReceiptEmailStepProps) {
  const { t } = useLanguage();
  const form = useForm({ defaultValues: { email: email === appConfig.SUPPORT_EMAIL ? '' : email } });
  const { errors } = form.formState;
  const typed = form.watch('email');
  const isNeeded = appConfig.IS_INTERNATIONAL || !appConfig.SUPPORT_EMAIL;
  const isSkipped = !isNeeded && !typed;
  const isTooShort = isNeeded && typed.length < MIN_EMAIL_LENGTH;

  return (
    <form
      className={styles.step}
      noValidate
      onSubmit={form.handleSubmit((values) => onSubmit(values.email || appConfig.SUPPORT_EMAIL))}
    >
      <p>
        <Markup of={isNeeded ? 'common:send_email_for_pro_site' : 'common:send_email'} />
      </p>
      <div className={styles.row}>
        <div className={styles.field}>
          <AppInput
            {...form.register('email', isSkipped ? {} : emailRules())}
            type="email"
            data-autofocus
            autoComplete="email"
            error={!!errors.email}
            aria-label={t('common:email')}
            aria-describedby="receipt-email-error"
            placeholder={t('common:email')}
          />
          <FormErrorText id="receipt-email-error" error={errors.email} />
        </div>
        <TouchTooltip label={t('common:enter_your_email')} disabled={!isTooShort}>
          <PrimaryButton variant="filled" type="submit" w={258} loading={isBusy} isDisabled={isTooShort}>
            {t(isSkipped ? 'common:skip' : 'common:continue')}
          </PrimaryButton>
        </TouchTooltip>
      </div>
    </form>
  );
}
