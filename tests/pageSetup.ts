import { setImmediate } from 'node:timers/promises';
import { configure } from '@testing-library/dom';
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

  const { cleanup } = await import('@testing-library/react');
  afterEach(cleanup);
  // What React has put off still needs the page, which is about to go.
  afterAll(() => setImmediate());
}

// A busy machine may take its time.
configure({ asyncUtilTimeout: 15_000 });
