import type { MouseEvent } from 'react';

/**
 * Returns false for clicks that the browser handles itself, for example Ctrl with a click, which opens a new browser
 * tab.
 */
export const isPlainClick = (event: MouseEvent): boolean =>
  event.button === 0 && !event.ctrlKey && !event.metaKey && !event.shiftKey && !event.altKey;
