// Calls the code that refreshes the chat list. The page can start without this code, so the browser loads it when the
// page is idle, and earlier calls wait for that. If the code can't be loaded, nothing is refreshed, because there is
// usually no connection then.
import { loadWhenIdle } from '~/foundation/shell/idleCode';

/** Calls `work` with the functions that refresh the chat list, as soon as their code has loaded. */
export const withListRefresh = (work: (code: typeof import('./refreshList')) => unknown): unknown =>
  loadWhenIdle(() => import('./refreshList')).then(work, () => {});
