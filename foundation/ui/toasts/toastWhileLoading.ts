import { translate } from '~/foundation/shell/language';
import { closeToast, toasts } from './toasts';

/** The toast closes after this time even if the work goes on. */
const LONGEST_MS = 60_000;

/** How many pieces of work are running. They all share one toast. */
let runningCount = 0;

/** Shows that something is loading until `work` has ended, so that the user doesn't press the button again. */
export function toastWhileLoading<Result>(work: Promise<Result>): Promise<Result> {
  runningCount += 1;
  const id = toasts.loadingToast(translate('common:loading'), LONGEST_MS);
  return work.finally(() => {
    runningCount -= 1;
    if (runningCount === 0) closeToast(id);
  });
}
