// What the sign-in and sign-up forms accept. A message is the key of its text.
const requiredRule = { required: 'validation_error:required' };

export const emailRules = {
  ...requiredRule,
  // Loose on purpose: an address in any script is left for the service to judge.
  pattern: { value: /^[^\s@]+@[^\s@.]+(\.[^\s@.]+)+$/, message: 'validation_error:invalidEmail' },
};

export const passwordRules = (tooShort: string) => ({
  ...requiredRule,
  minLength: { value: 8, message: tooShort },
  maxLength: { value: 32, message: 'validation_error:password_length_no_more' },
});
