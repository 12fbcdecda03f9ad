/*
 * Asks for a new password and its repetition, and lets the submit through only when both match.
 * The two fields belong to the same form as the e-mail address, which is why the step can read the
 * address without asking for it. Their rules refer to each other, so that a change to either one
 * updates the mismatch message. Requesting the code is left to the caller, and the way back is
 * closed while that request runs.
 */
import { type FormEventHandler, useState } from 'react';
import type { UseFormReturn } from 'react-hook-form';
import { useLanguage } from '~/foundation/shell/language';
import { EyeIcon } from '~/foundation/ui/icons/EyeIcon';
import { EyeOffIcon } from '~/foundation/ui/icons/EyeOffIcon';
import { passwordRules, requiredRule } from '../authRules';
import { EmailOfPassword, PasswordInput } from '../fields/PasswordField';
import { PlainField } from '../fields/PlainField';
import { useFocusedField } from '../fields/useFocusedField';
import type { SignUpValues } from '../types';
import { ModalStep } from './ModalStep';
import { ModalSubmitButton } from './ModalSubmitButton';

interface ModalPasswordStepProps {
  form: UseFormReturn<SignUpValues>;
  isRequestingCode: boolean;
  onSubmit: FormEventHandler;
  onBack: () => void;
}

/** The step of the sign-up dialog that asks for a new password, twice. */
export function ModalPasswordStep({ form, isRequestingCode, onSubmit, onBack }: ModalPasswordStepProps) {
  const { t } = useLanguage();
  // One flag serves both inputs, so they are shown or hidden together. Only the first input gets
  // the button that switches it.
  const [isShown, setIsShown] = useState(false);
  const { password, passwordRepeat } = form.formState.errors;
  // `deps` makes react-hook-form check the repetition again when it validates a change of the
  // password. Otherwise, after a mismatch, correcting the first field would leave the old error
  // under the second.
  const passwordField = useFocusedField(
    form.register('password', { ...passwordRules('validation_error:password_length_more'), deps: 'passwordRepeat' }),
  );
  const repeatField = form.register('passwordRepeat', {
    ...requiredRule(),
    // Returning `true` accepts the value, and returning a text refuses it with that message. If
    // the password is `long enough` and the repetition is `long enoug`, the comparison fails and
    // the translated text appears. Two empty fields would match, so the required rule, which is
    // checked first, has to catch them.
    validate: (value, values) => value === values.password || t('validation_error:passwordsMismatch'),
  });

  return (
    <ModalStep title={t('common:registration')} onBack={onBack} isBackDisabled={isRequestingCode} onSubmit={onSubmit}>
      <EmailOfPassword email={form.getValues('email')} />
      <PlainField message={password?.message}>
        <PasswordInput
          isShown={isShown}
          onToggleVisibility={() => setIsShown(!isShown)}
          Eye={isShown ? EyeOffIcon : EyeIcon}
          error={!!password}
          {...passwordField}
          autoComplete="new-password"
          aria-label={t('field:password')}
          placeholder={t('field:password')}
          data-test-id="sign_up_form_password"
        />
      </PlainField>
      <PlainField message={passwordRepeat?.message}>
        <PasswordInput
          isShown={isShown}
          error={!!passwordRepeat}
          {...repeatField}
          autoComplete="new-password"
          aria-label={t('field:password_repeat')}
          placeholder={t('field:password_repeat')}
          data-test-id="sign_up_form_repeat_password"
        />
      </PlainField>
      <ModalSubmitButton loading={isRequestingCode} dataTestId="sign_up_form_submit">
        {t('sign_up:submit')}
      </ModalSubmitButton>
    </ModalStep>
  );
}
