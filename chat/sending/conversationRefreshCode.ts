// Calls the code that refreshes an open chat. The page can start without this code, so the browser loads it when the
// page is idle, and earlier calls wait for that. If the code can't be loaded, nothing is refreshed, because there is
// usually no connection then.
import { loadWhenIdle } from '~/foundation/shell/idleCode';

/** Calls `work` with the functions that refresh an open chat, as soon as their code has loaded. */
export const withConversationRefresh = (work: (code: typeof import('./refreshConversation')) => unknown): unknown =>
  loadWhenIdle(() => import('./refreshConversation')).then(work, () => {});
