// The sign-up dialog, in which a visitor signs up without leaving the page.
import { useForm } from 'react-hook-form';
import { useLanguage } from '~/foundation/shell/language';
import { AppModal } from '~/foundation/ui/controls/AppModal';
import type { CodeValues, SignUpValues } from '../types';
import { ModalCodeStep } from './ModalCodeStep';
import { ModalEmailStep } from './ModalEmailStep';
import { ModalPasswordStep } from './ModalPasswordStep';
import { readStoredSignUp, useSignUpStep } from './storedSignUp';
import { useEmailFromLink } from './useEmailFromLink';
import { useRegistration } from './useRegistration';

interface SignUpModalProps {
  isOpen: boolean;
  onClose: () => void;
  /** Runs each time the service has sent a code by e-mail. */
  onRegister?: () => void;
}

/**
 * The sign-up dialog. If the user closes it and opens it again on the same page, it shows the same step and all typed
 * values.
 */
export default function SignUpModal({ isOpen, onClose, onRegister }: SignUpModalProps) {
  const { t } = useLanguage();
  const registration = useRegistration(onRegister);
  // Read on each render, but only the values of the first one become the defaults of the form. The
  // password isn't stored, so it starts empty after a reload.
  const { email, isAdvertisingAccepted } = readStoredSignUp();
  const accountForm = useForm<SignUpValues>({
    defaultValues: {
      email,
      password: '',
      passwordRepeat: '',
      isAdvertisingAccepted,
      isPolicyAccepted: false,
    },
  });
  // A form of its own, so that clearing the code leaves the account alone. Both confirming a code
  // and requesting a new one still need those values.
  const codeForm = useForm<CodeValues>({ defaultValues: { code: '' } });
  const { step, openStep, submitEmail } = useSignUpStep(accountForm);
  // An address from the link replaces the stored one and leads back to the first step. It must be
  // set before `openStep`, which stores what the form holds at that moment.
  useEmailFromLink((email) => {
    accountForm.setValue('email', email);
    openStep('email');
  });

  async function requestCode({ email, password, isAdvertisingAccepted }: SignUpValues) {
    // After a reload at the code step, the password is empty and its field isn't registered, so
    // `handleSubmit` has no rule that stops it. A request for a new code then leads to the
    // password step.
    if (!password) return openStep('password');
    // Picks three fields, so the repeated password and the consent to the policy aren't sent. On
    // failure the current step stays open.
    if (!(await registration.requestCode({ email, password, isAdvertisingAccepted }))) return;
    codeForm.reset();
    openStep('code');
  }

  async function confirmCode({ code }: CodeValues) {
    const problem = await registration.confirmCode(accountForm.getValues(), code);
    // A broken service gives no problem, so the typed code stays for another attempt.
    if (problem) codeForm.reset();
  }

  // Functions, so that only the elements of the current step are created.
  const steps = {
    email: () => <ModalEmailStep form={accountForm} onSubmit={submitEmail} />,
    password: () => (
      <ModalPasswordStep
        form={accountForm}
        isRequestingCode={registration.isRequestingCode}
        onSubmit={accountForm.handleSubmit(requestCode)}
        onBack={() => openStep('email')}
      />
    ),
    code: () => (
      <ModalCodeStep
        form={codeForm}
        registration={registration}
        onSubmit={codeForm.handleSubmit(confirmCode)}
        onNewCode={accountForm.handleSubmit(requestCode)}
        onBack={() => openStep('password')}
      />
    ),
  };

  return (
    <AppModal
      isOpen={isOpen}
      onClose={onClose}
      title={t('common:registration')}
      hideHeader
      isSheet
      backGround="var(--whiteToBlack)"
      body={steps[step]()}
      paddingTop={16}
      paddingRight={16}
      paddingBottom={16}
      paddingLeft={16}
    />
  );
}
