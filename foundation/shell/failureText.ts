import type { TextKey } from '~/foundation/format/translate';
import { errorMessageOf } from '~/foundation/http/httpError';
import { translate } from './language';

/** Returns the text that tells the user about a failed request: the service's own message, if there is one. */
export const failureText = (failure: unknown, fallback: TextKey = 'common:unknown_error_repeat'): string =>
  errorMessageOf(failure) ?? translate(fallback);
