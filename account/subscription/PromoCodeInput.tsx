/*
 * Shows either a small form for a promo code or, once there is a discount percentage, only a
 * message with that percentage. The typed text belongs to the caller: each keystroke goes out
 * through `onChange`, and submitting calls `onApply` without arguments.
 */
import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { AppInput } from '~/foundation/ui/controls/AppInput';
import styles from './PromoCodeInput.module.css';

const MAX_CODE_LENGTH = 10;

interface PromoCodeInputProps {
  value: string;
  onChange: (typed: string) => void;
  onApply: () => void;
  isRefused: boolean;
  isLoading: boolean;
  isDisabled: boolean;
  /** Missing until the service has accepted a promo code. */
  discountPercent?: number;
}

/** The field for a promo code. Once the code is accepted, shows the discount instead. */
export function PromoCodeInput(props: PromoCodeInputProps) {
  const { value, onChange, onApply, isRefused, isLoading, isDisabled, discountPercent } = props;
  const { t } = useLanguage();
  // Compared with undefined rather than tested for truth, so a discount of 0 would still count as
  // accepted.
  if (discountPercent !== undefined) {
    return <output className={styles.active}>{t('common:promocode_activated', { percent: discountPercent })}</output>;
  }
  return (
    <form
      className={styles.form}
      onSubmit={(event) => {
        // Without this, the browser would submit the form itself and reload the page.
        event.preventDefault();
        // A code of spaces only is ignored. Trimming serves just this test, so the caller's value
        // keeps its spaces.
        if (value.trim()) onApply();
      }}
    >
      <AppInput
        className={styles.field}
        value={value}
        onChange={({ target }) => onChange(target.value)}
        error={isRefused}
        maxLength={MAX_CODE_LENGTH}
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
