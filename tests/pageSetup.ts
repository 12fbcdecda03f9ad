// Prepares the environment in which all unit tests run.
import { setTimeout } from 'node:timers/promises';
import { afterAll, afterEach, vi } from 'vitest';

/** In milliseconds. A dialog that closes waits this long before it returns the focus. */
const DIALOG_SETTLED = 10;

// Provides at once the code that pages load when they are idle. A test that controls the clock can't wait for files.
vi.mock('~/chat/list/listRefreshCode', async () => {
  const code = await import('~/chat/list/refreshList');
  return { withListRefresh: (work: (loaded: typeof code) => unknown) => work(code) };
});
vi.mock('~/chat/sending/conversationRefreshCode', async () => {
  const code = await import('~/chat/sending/refreshConversation');
  return { withConversationRefresh: (work: (loaded: typeof code) => unknown) => work(code) };
});

// Adds what every browser has and jsdom lacks.
if (typeof window !== 'undefined') {
  window.ResizeObserver ??= class {
    observe() {}
    unobserve() {}
    disconnect() {}
  };
  // The window is wide, and the computer has a mouse.
  window.matchMedia ??= (media) =>
    Object.assign(new EventTarget(), { media, matches: /min-width|fine/.test(media) }) as MediaQueryList;
  HTMLElement.prototype.showPopover ??= () => {};
  HTMLElement.prototype.hidePopover ??= () => {};

  const { cleanup, configure } = await import('@testing-library/react');
  // Long, because a busy machine can be slow.
  configure({ asyncUtilTimeout: 15_000 });
  afterEach(cleanup);
  // Waits until the timers of React and of closed dialogs have run, because they may still need the document, which is
  // removed after the tests. They run before this timer, even on a busy machine, because timers run in order.
  afterAll(() => setTimeout(DIALOG_SETTLED));
}
