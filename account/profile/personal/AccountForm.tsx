import type { FormEventHandler, ReactNode } from 'react';
import { useCloseOnBack } from '~/foundation/shell/dialogHistory';
import { useLanguage } from '~/foundation/shell/language';
import { BrandButton, NeutralButton } from '~/foundation/ui/controls/buttonPresets';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { BackArrowIcon } from '~/foundation/ui/icons/BackArrowIcon';
import styles from './AccountForm.module.css';

interface AccountFormProps {
  heading: string;
  title: string;
  /** The field and its explanation. */
  children: ReactNode;
  submitText: string;
  /** The button's least width in pixels. Longer texts make the button wider. */
  submitWidth: number;
  isSubmitting: boolean;
  onSubmit: FormEventHandler;
  onBack: () => void;
}

/**
 * A form that replaces the content of a profile tab, for example to change the password. The browser's Back button does
 * the same as the "Back" button.
 */
export function AccountForm(props: AccountFormProps) {
  const { heading, title, children, submitText, submitWidth, isSubmitting, onSubmit, onBack } = props;
  const { t } = useLanguage();
  useCloseOnBack(true, onBack);
  return (
    <div className={styles.page}>
      <header>
        <IconButton size={40} label={t('common:back')} onClick={onBack}>
          <BackArrowIcon size="24px" color="currentColor" />
        </IconButton>
        <h2>{heading}</h2>
      </header>
      <form onSubmit={onSubmit} noValidate>
        <h1>{title}</h1>
        {children}
        <div className={styles.buttons}>
          <NeutralButton miw={101} onClick={onBack}>
            {t('profile:cancel')}
          </NeutralButton>
          <BrandButton type="submit" miw={submitWidth} loading={isSubmitting} dataTestId="profile_form_submit">
            {submitText}
          </BrandButton>
        </div>
      </form>
    </div>
  );
}
