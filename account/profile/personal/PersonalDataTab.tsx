import { Activity, type MouseEvent, Suspense, useEffect, useState } from 'react';
import { appConfig } from '~/foundation/config/appConfig';
import { storageKeys } from '~/foundation/config/storageKeys';
import { sessionStore } from '~/foundation/native/storage';
import { useLanguage } from '~/foundation/shell/language';
import { refetchUser, useUserContext } from '~/foundation/shell/user';
import { BrandButton, GhostButton } from '~/foundation/ui/controls/buttonPresets';
import { useFocusFallback } from '~/foundation/ui/controls/restoreFocus';
import { lazyPart } from '~/foundation/ui/lateParts/lazyPart';
import { InfoModal } from '../../InfoModal';
import { CheckCircleIcon } from '../../profileIcons';
import { useTabDialog } from '../../useTabDialog';
import { AccountCard } from './AccountCard';
import { AvatarCard } from './AvatarCard';
import { EmailCodeForm } from './EmailCodeForm';
import { EmailForm } from './EmailForm';
import { PasswordForm } from './PasswordForm';
import styles from './PersonalDataTab.module.css';
import { PlanCard } from './PlanCard';

const DriveCard = lazyPart(() => import('../tabs/DriveCard'));

/** The tab shows its cards, or one of three forms in their place. */
type Step = 'cards' | 'email' | 'emailCode' | 'password';

/** The tab with the user's name, plan and sign-in data. It also shows the forms for a new e-mail or password. */
export function PersonalDataTab() {
  const { t } = useLanguage();
  const { user } = useUserContext();
  // The new e-mail is stored, because a phone may unload the page while the user looks for the code in their e-mails.
  const [newEmail, setNewEmail] = useState(() => sessionStore.getItem(storageKeys.EMAIL_IN_CHANGE) ?? '');
  // The page may have been unloaded before the response to a correct code arrived. Then the account has the new e-mail.
  const isEmailOwn = newEmail.toLowerCase() === (user?.email ?? '').toLowerCase();
  const [step, setStep] = useState<Step>(newEmail && !isEmailOwn ? 'emailCode' : 'cards');
  const [isEmailChanged, setIsEmailChanged] = useTabDialog();
  const [isPasswordUpdated, setIsPasswordUpdated] = useTabDialog();

  // The new e-mail is stored while the form for the code is open. When the form closes, the change is done or the user
  // has given it up, so the stored e-mail is removed. If the page is reloaded, the e-mail stays stored.
  useEffect(() => {
    if (step !== 'emailCode') return;
    sessionStore.setItem(storageKeys.EMAIL_IN_CHANGE, newEmail);
    return () => sessionStore.removeItem(storageKeys.EMAIL_IN_CHANGE);
  }, [step, newEmail]);

  /** The button that has opened a form. It gets the focus back when the form closes. */
  const opener = useFocusFallback(step);
  const openBy = (showForm: () => void) => (event: MouseEvent<HTMLButtonElement>) => {
    opener.current = event.currentTarget;
    showForm();
  };

  const showCards = () => {
    setStep('cards');
    setIsEmailChanged(false);
    setIsPasswordUpdated(false);
  };
  const endWith = (setIsOpen: (isOpen: boolean) => void) => () => {
    setStep('cards');
    setIsOpen(true);
  };
  const showEmail = () => setStep('email');
  const changeEmail = () => {
    setNewEmail('');
    showEmail();
  };
  const showPassword = () => {
    refetchUser();
    setIsEmailChanged(false);
    setStep('password');
  };
  const showCodeForm = (email: string) => {
    setNewEmail(email);
    setStep('emailCode');
  };

  const closeButton = (
    <GhostButton miw={110} onClick={showCards}>
      {t('common:close')}
    </GhostButton>
  );
  return (
    <>
      {step === 'password' && <PasswordForm onUpdated={endWith(setIsPasswordUpdated)} onBack={showCards} />}
      {step === 'email' && <EmailForm email={newEmail} onSent={showCodeForm} onBack={showCards} />}
      {step === 'emailCode' && (
        <EmailCodeForm email={newEmail} onVerified={endWith(setIsEmailChanged)} onBack={showEmail} />
      )}
      {/* Hidden cards keep their state, for example a name that the user is typing. */}
      <Activity mode={step === 'cards' ? 'visible' : 'hidden'}>
        <div className={styles.cards}>
          <AvatarCard />
          <PlanCard />
          <AccountCard onChangeEmail={openBy(changeEmail)} onChangePassword={openBy(showPassword)} />
          {user?.id === appConfig.INTEGRATIONS_USER_ID && (
            <Suspense>
              <DriveCard />
            </Suspense>
          )}
        </div>
      </Activity>
      <InfoModal
        isOpen={isEmailChanged}
        onClose={showCards}
        size="md"
        borderRadius={16}
        icon={<CheckCircleIcon size="26px" />}
        title={t('profile:email_successfully_changed')}
        message={
          <>
            {t('profile:current_email', { value: 'email -' })} <span className={styles.email}>{newEmail}</span>
            <br />
            {t('profile:recommend_change_password')}
          </>
        }
        buttons={
          <>
            {closeButton}
            <BrandButton miw={170} onClick={showPassword}>
              {t('profile:changed_password')}
            </BrandButton>
          </>
        }
      />
      <InfoModal
        isOpen={isPasswordUpdated}
        onClose={showCards}
        size="md"
        borderRadius={16}
        icon={<CheckCircleIcon size="26px" />}
        title={t('profile:password_updated')}
        message={t('profile:continue_using_account')}
        buttons={closeButton}
      />
    </>
  );
}
