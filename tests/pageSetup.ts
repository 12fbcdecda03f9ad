import { setImmediate } from 'node:timers/promises';
import { afterAll, afterEach } from 'vitest';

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
  // What React has put off still needs the page, which is about to go.
  afterAll(() => setImmediate());
}
