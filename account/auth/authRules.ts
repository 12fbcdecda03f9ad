// What the sign-in and sign-up forms accept, and what they say of anything else.
import { toAsciiDigits } from '~/foundation/format/asciiDigits';
import type { TextKey } from '~/foundation/format/translate';
import { translate } from '~/foundation/shell/language';

export const requiredRule = () => ({ required: translate('validation_error:required') });

export const emailRules = () => ({
  ...requiredRule(),
  pattern: {
    // Loose on purpose: an address in any script is left for the service to judge.
    value: /^[^\s@]+@[^\s@.]+(\.[^\s@.]+)+$/,
    message: translate('validation_error:invalidEmail'),
  },
});

export const passwordRules = (tooShort: TextKey) => ({
  ...requiredRule(),
  minLength: { value: 8, message: translate(tooShort) },
  maxLength: { value: 32, message: translate('validation_error:password_length_no_more') },
});

/** Letters show a code in groups, and what is copied from them may bring invisible marks along. */
export const normalizeCode = (typed: string): string => toAsciiDigits(typed).replace(/[\s\p{Cf}]/gu, '');
