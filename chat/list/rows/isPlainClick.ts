import type { MouseEvent } from 'react';

/** The browser's own ways of opening a link stay the browser's. */
export const isPlainClick = (event: MouseEvent): boolean =>
  event.button === 0 && !event.ctrlKey && !event.metaKey && !event.shiftKey && !event.altKey;
