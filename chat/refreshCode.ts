// Calls the code that refreshes chats and lists. The page can start without this code, so the browser loads it when the
// page is idle, and earlier calls wait for that. If the code can't be loaded, nothing is refreshed, because there is
// usually no connection then.
import { loadWhenIdle } from '~/foundation/shell/idleCode';

/** Calls `work` with the functions that refresh the chat list, as soon as their code has loaded. */
export const withListRefresh = (work: (code: typeof import('./list/refreshList')) => unknown): unknown =>
  loadWhenIdle(() => import('./list/refreshList')).then(work, () => {});

/** Calls `work` with the functions that refresh an open chat, as soon as their code has loaded. */
export const withConversationRefresh = (
  work: (code: typeof import('./sending/refreshConversation')) => unknown,
): unknown => loadWhenIdle(() => import('./sending/refreshConversation')).then(work, () => {});
