import { translate } from '~/foundation/shell/language';
import { closeToast, toasts } from './toasts';

/** The toast closes after this time even if the work goes on. */
const LONGEST_MS = 60_000;

/** Shows that something is loading until `work` has ended, so that the user doesn't press the button again. */
export function toastWhileLoading<Result>(work: Promise<Result>): Promise<Result> {
  const id = toasts.loadingToast(translate('common:loading'), LONGEST_MS);
  return work.finally(() => closeToast(id));
}
