import { Suspense, useState } from 'react';
import { appConfig } from '~/foundation/config/appConfig';
import { useLanguage } from '~/foundation/shell/language';
import { refetchUser, useUserContext } from '~/foundation/shell/user';
import { BrandButton, GhostButton } from '~/foundation/ui/controls/buttonPresets';
import { lazyPart } from '~/foundation/ui/lateParts/lazyPart';
import { InfoModal } from '../InfoModal';
import { CheckCircleIcon } from '../tabIcons';
import { AccountCard } from './AccountCard';
import { AvatarCard } from './AvatarCard';
import { EmailCodeForm } from './EmailCodeForm';
import { EmailForm } from './EmailForm';
import { PasswordForm } from './PasswordForm';
import styles from './PersonalDataTab.module.css';
import { PlanCard } from './PlanCard';

const DriveCard = lazyPart(() => import('../tabs/DriveCard').then((module) => ({ default: module.DriveCard })));

/** The cards, or the form that has taken their place; the last two steps stand over the cards. */
type Step = 'cards' | 'email' | 'emailCode' | 'password' | 'emailChanged' | 'passwordUpdated';

export function PersonalDataTab() {
  const { t } = useLanguage();
  const { user } = useUserContext();
  const [step, setStep] = useState<Step>('cards');
  const [newEmail, setNewEmail] = useState('');

  const showCards = () => setStep('cards');
  const showEmail = () => setStep('email');
  const showPassword = () => {
    refetchUser();
    setStep('password');
  };
  const askForCode = (email: string) => {
    setNewEmail(email);
    setStep('emailCode');
  };

  if (step === 'password') return <PasswordForm onUpdated={() => setStep('passwordUpdated')} onBack={showCards} />;
  if (step === 'email') return <EmailForm onSent={askForCode} onBack={showCards} />;
  if (step === 'emailCode') {
    return <EmailCodeForm email={newEmail} onVerified={() => setStep('emailChanged')} onBack={showEmail} />;
  }
  const closeButton = <GhostButton onClick={showCards}>{t('common:close')}</GhostButton>;
  return (
    <div className={styles.cards}>
      <AvatarCard />
      <PlanCard />
      <AccountCard onChangeEmail={showEmail} onChangePassword={showPassword} />
      {user?.id === appConfig.INTEGRATIONS_USER_ID && (
        <Suspense>
          <DriveCard />
        </Suspense>
      )}
      <InfoModal
        isOpen={step === 'emailChanged'}
        onClose={showCards}
        size="lg"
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
            <BrandButton onClick={showPassword}>{t('profile:changed_password')}</BrandButton>
          </>
        }
      />
      <InfoModal
        isOpen={step === 'passwordUpdated'}
        onClose={showCards}
        size="lg"
        icon={<CheckCircleIcon size="26px" />}
        title={t('profile:password_updated')}
        message={t('profile:continue_using_account')}
        buttons={closeButton}
      />
    </div>
  );
}
