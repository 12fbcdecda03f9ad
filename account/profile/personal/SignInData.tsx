/*
 * Chooses between two views by whether the user has an e-mail: a single button that adds one, or
 * two rows that change the e-mail and the password. It changes nothing itself; each click goes to
 * a handler from the parent.
 */
import type { MouseEventHandler } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { PrimaryButton } from '~/foundation/ui/controls/PrimaryButton';
import { ChevronRightLineIcon } from '~/foundation/ui/icons/ChevronRightLineIcon';
import { MailIcon } from '~/foundation/ui/icons/MailIcon';
import { LockIcon } from '../../profileIcons';
import styles from './AccountCard.module.css';

export interface SignInDataProps {
  /**
   * Called both for adding a first e-mail and for changing an existing one, so the handler must
   * cope with a user who has none.
   */
  onChangeEmail: MouseEventHandler<HTMLButtonElement>;
  onChangePassword: MouseEventHandler<HTMLButtonElement>;
}

/**
 * Shows buttons that change the user's e-mail and password. A user without an e-mail can only add one, because they
 * sign in through another site and have no password.
 */
export function SignInData({ onChangeEmail, onChangePassword }: SignInDataProps) {
  const { t } = useLanguage();
  const email = useUserContext().user?.email;

  // An empty string counts as no e-mail, just like a missing user.
  if (!email) {
    return (
      <div>
        <h3>{t('profile:email_title')}</h3>
        <PrimaryButton w="fit-content" mt={8} fz={16} py={8} onClick={onChangeEmail} dataTestId="profile_link_email">
          {t('profile:link_email')}
        </PrimaryButton>
      </div>
    );
  }
  // The password row draws a fixed twelve dots, which say nothing about the real length. Its
  // `aria-label` gives screen readers a meaningful name in place of the dots.
  return (
    <>
      <div>
        <h3>{t('profile:email_title')}</h3>
        <button type="button" className={styles.row} onClick={onChangeEmail} data-test-id="profile_email">
          <MailIcon size="24px" />
          <span>{t('profile:email_label', { value: email })}</span>
          <ChevronRightLineIcon size="24px" />
        </button>
      </div>
      <div>
        <h3>{t('profile:password_title')}</h3>
        <button
          type="button"
          className={styles.row}
          aria-label={t('profile:change_password')}
          onClick={onChangePassword}
          data-test-id="profile_password"
        >
          <LockIcon size="24px" />
          <span>{'•'.repeat(12)}</span>
          <ChevronRightLineIcon size="24px" />
        </button>
      </div>
    </>
  );
}
