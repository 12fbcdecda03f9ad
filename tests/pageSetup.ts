import { setTimeout } from 'node:timers/promises';
import { afterAll, afterEach, vi } from 'vitest';

/** As long as a dialog that closes waits before it gives the focus back. */
const DIALOG_SETTLED = 10;

// Here every page has come to rest, and its code is there: no test's clock can wait for a file.
vi.mock('~/chat/renewals', async () => {
  const [list, conversation] = await Promise.all([
    import('~/chat/list/refreshList'),
    import('~/chat/sending/refreshConversation'),
  ]);
  return {
    withListRefresh: (work: (code: typeof list) => unknown) => work(list),
    withConversationRefresh: (work: (code: typeof conversation) => unknown) => work(conversation),
  };
});

// What every browser has and the unit tests' page lacks.
if (typeof window !== 'undefined') {
  window.ResizeObserver ??= class {
    observe() {}
    unobserve() {}
    disconnect() {}
  };
  HTMLElement.prototype.showPopover ??= () => {};
  HTMLElement.prototype.hidePopover ??= () => {};

  const { cleanup, configure } = await import('@testing-library/react');
  // A busy machine may take its time.
  configure({ asyncUtilTimeout: 15_000 });
  afterEach(cleanup);
  // What React and a dialog's focus have put off still needs the page, which is about to go. Timers run in their order,
  // however busy the machine is.
  afterAll(() => setTimeout(DIALOG_SETTLED));
}
