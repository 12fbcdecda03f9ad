/*
 * Leads the user through the sign-up page and decides which step is shown. `useSignUpStep` holds
 * the current step and stores it, `accountForm` keeps the account across the first two steps, and
 * `codeForm` holds the code. Submitting the password requests a code through `registration`, and
 * only its success opens the last step, which confirms the code together with the values of
 * `accountForm`.
 */
import { useForm } from 'react-hook-form';
import { reportSignUp } from '../signUpReport';
import type { CodeValues, NewAccount } from '../types';
import { SignUpCodeStep } from './SignUpCodeStep';
import { SignUpEmailStep } from './SignUpEmailStep';
import { SignUpPasswordStep } from './SignUpPasswordStep';
import { readStoredSignUp, useSignUpStep } from './storedSignUp';
import { useEmailFromLink } from './useEmailFromLink';
import { useRegistration } from './useRegistration';

interface SignUpPageFormProps {
  /**
   * Called each time the service has e-mailed a code to the user. This property also has a second effect: it hides the
   * "Back" buttons.
   */
  onRegister?: () => void;
}

/** Shows the steps of the sign-up page: e-mail, password and code. */
export function SignUpPageForm({ onRegister }: SignUpPageFormProps) {
  const registration = useRegistration(onRegister, () => reportSignUp('email'));
  const { email, isAdvertisingAccepted } = readStoredSignUp();
  const accountForm = useForm<NewAccount>({
    mode: 'onTouched',
    defaultValues: { email, password: '', isAdvertisingAccepted },
  });
  const codeForm = useForm<CodeValues>({ defaultValues: { code: '' } });
  const { step, openStep, submitEmail } = useSignUpStep(accountForm);
  // The address must be in the form before `openStep` runs, because that stores the form's values.
  useEmailFromLink((email) => {
    accountForm.setValue('email', email);
    openStep('email');
  });

  async function requestCode(account: NewAccount) {
    // Empty after a reload, since the password is never stored. Someone who then asks for a new
    // code at the last step must type it again first.
    if (!account.password) return openStep('password');
    if (!(await registration.requestCode(account))) return;
    codeForm.reset();
    openStep('code');
  }

  async function confirmCode({ code }: CodeValues) {
    const problem = await registration.confirmCode(accountForm.getValues(), code);
    // Nothing is returned on success, nor when the service itself is broken. The typed code then
    // stays in the field.
    if (!problem) return;
    codeForm.setValue('code', '');
    codeForm.setError('code', { message: problem }, { shouldFocus: true });
  }

  // The code step also goes back to the e-mail, while in the dialog it goes back to the password.
  const onBack = onRegister ? undefined : () => openStep('email');

  if (step === 'email') {
    return (
      <SignUpEmailStep form={accountForm} isRequestingCode={registration.isRequestingCode} onSubmit={submitEmail} />
    );
  }
  if (step === 'password') {
    return (
      <SignUpPasswordStep
        form={accountForm}
        isRequestingCode={registration.isRequestingCode}
        onSubmit={accountForm.handleSubmit(requestCode)}
        onBack={onBack}
      />
    );
  }
  // Reading the address once is enough, as no field of this step changes it.
  return (
    <SignUpCodeStep
      form={codeForm}
      email={accountForm.getValues('email')}
      registration={registration}
      onSubmit={codeForm.handleSubmit(confirmCode)}
      onNewCode={accountForm.handleSubmit(requestCode)}
      onBack={onBack}
    />
  );
}
