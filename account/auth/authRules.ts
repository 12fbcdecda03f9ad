// The validation rules of the sign-in and sign-up forms, with their error messages.
import { toAsciiDigits } from '~/foundation/format/asciiDigits';
import type { TextKey } from '~/foundation/format/translate';
import { translate } from '~/foundation/shell/language';

/** Returns the form rule for a field that can't stay empty. */
export const requiredRule = () => ({ required: translate('validation_error:required') });

/** Returns the form rules for an e-mail address. */
export const emailRules = () => ({
  ...requiredRule(),
  pattern: {
    // Loose on purpose, because addresses can contain letters of any script. The service checks them.
    value: /^[^\s@]+@[^\s@.]+(\.[^\s@.]+)+$/,
    message: translate('validation_error:invalidEmail'),
  },
});

const MIN_PASSWORD_LENGTH = 8;
const MAX_PASSWORD_LENGTH = 32;

export const hasAllowedPasswordLength = ({ length }: string): boolean =>
  length >= MIN_PASSWORD_LENGTH && length <= MAX_PASSWORD_LENGTH;

/** Returns the form rules for a password. `tooShort` is the text key of the error message for a short password. */
export const passwordRules = (tooShort: TextKey) => ({
  ...requiredRule(),
  minLength: { value: MIN_PASSWORD_LENGTH, message: translate(tooShort) },
  maxLength: { value: MAX_PASSWORD_LENGTH, message: translate('validation_error:password_length_no_more') },
});

/**
 * Returns a typed code as the service expects it. Changes the digits of other scripts to ASCII digits. Removes spaces,
 * because e-mails show codes in groups of digits, and invisible characters, which copying from an e-mail can add.
 */
export const normalizeCode = (typed: string): string => toAsciiDigits(typed).replace(/[\s\p{Cf}]/gu, '');
