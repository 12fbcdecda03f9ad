// What other windows and devices have done is asked for by code that nobody needs to begin: it comes once the page rests, and
// whoever asks before waits for it. Without a line there is nothing to ask for.
import { atRest } from '~/foundation/shell/idleCode';

export const withList = (work: (code: typeof import('./list/renewList')) => unknown): unknown =>
  atRest(() => import('./list/renewList')).then(work, () => {});

export const withConversation = (work: (code: typeof import('./sending/renewConversation')) => unknown): unknown =>
  atRest(() => import('./sending/renewConversation')).then(work, () => {});
