// What other windows and devices have done is asked for by code that nobody needs to begin: it comes once the page rests, and
// whoever asks before waits for it. Without a line there is nothing to ask for.
import { loadWhenIdle } from '~/foundation/shell/idleCode';

export const withListRefresh = (work: (code: typeof import('./list/refreshList')) => unknown): unknown =>
  loadWhenIdle(() => import('./list/refreshList')).then(work, () => {});

export const withConversationRefresh = (
  work: (code: typeof import('./sending/refreshConversation')) => unknown,
): unknown => loadWhenIdle(() => import('./sending/refreshConversation')).then(work, () => {});
