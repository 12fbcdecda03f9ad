import { useForm } from 'react-hook-form';
import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { AppInput } from '~/foundation/ui/controls/AppInput';
import styles from './PromoCodeInput.module.css';

const LONGEST_CODE = 10;

interface PromoCodeInputProps {
  onClick: (promocode: string) => void;
  isLoading: boolean;
  isDisabled: boolean;
  /** Given once a code is active. */
  discountPercent?: number;
}

export function PromoCodeInput({ onClick, isLoading, isDisabled, discountPercent }: PromoCodeInputProps) {
  const { t } = useLanguage();
  const form = useForm({ defaultValues: { promocode: '' } });
  if (discountPercent !== undefined) {
    return <output className={styles.active}>{t('common:promocode_activated', { percent: discountPercent })}</output>;
  }
  return (
    <form className={styles.form} noValidate onSubmit={form.handleSubmit(({ promocode }) => onClick(promocode))}>
      <AppInput
        {...form.register('promocode', { required: true, maxLength: LONGEST_CODE })}
        className={styles.field}
        maxLength={LONGEST_CODE}
        readOnly={isLoading || isDisabled}
        autoComplete="off"
        aria-label={t('common:promocode_placeholder')}
        placeholder={t('common:promocode_placeholder')}
      />
      <AppButton variant="filled" type="submit" h="auto" loading={isLoading} isDisabled={isDisabled}>
        {t('common:apply')}
      </AppButton>
    </form>
  );
}
