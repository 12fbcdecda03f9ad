import { configure } from '@testing-library/dom';

// What every browser has and the unit tests' page lacks.
if (typeof window !== 'undefined') {
  window.ResizeObserver ??= class {
    observe() {}
    unobserve() {}
    disconnect() {}
  };
  HTMLElement.prototype.showPopover ??= () => {};
  HTMLElement.prototype.hidePopover ??= () => {};
}

// A busy machine may take its time.
configure({ asyncUtilTimeout: 15_000 });
