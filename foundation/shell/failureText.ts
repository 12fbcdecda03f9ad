import type { TextKey } from '~/foundation/format/translate';
import { errorMessageOf } from '~/foundation/http/httpError';
import { translate } from './language';

/** What to tell the user about a refused request: the service's own words where it has any. */
export const failureText = (failure: unknown, fallback: TextKey = 'common:unknown_error_repeat'): string =>
  errorMessageOf(failure) ?? translate(fallback);
