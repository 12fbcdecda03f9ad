import { AppInput, type AppInputProps } from '~/foundation/ui/controls/AppInput';

/** The field for the code from the e-mail. */
export function CodeField(props: AppInputProps) {
  return (
    <AppInput
      autoComplete="one-time-code"
      inputMode="numeric"
      data-test-id="sign_up_form_confirmation_code"
      {...props}
    />
  );
}
