// Loads the code that copies answers before the user copies one, because a copy event can't wait for code. Until it is
// loaded, the browser copies in its own way.
import type { markupOfAnswer } from './copiedAnswer';

let readMarkup: typeof markupOfAnswer | undefined;

/**
 * Loads the code that copies answers, if it isn't loaded yet. Called early, for example when the user selects text or
 * points at a copy button.
 */
export async function prepareCopying(): Promise<void> {
  if (readMarkup) return;
  try {
    const copying = await import('./copiedAnswer');
    readMarkup = copying.markupOfAnswer;
    document.addEventListener('copy', copying.copySelection);
  } catch {
    // The code couldn't be loaded, for example without a connection. The next call tries again.
  }
}

/** Returns the markup of the answer in a message, if the code for it is loaded. */
export const clipboardMarkupOf = (message: Element | null | undefined): string | undefined =>
  message ? readMarkup?.(message) : undefined;

/** Calls `prepareCopying` when the user selects text. Returns a function that ends this. */
export function prepareCopyingOnSelection(): () => void {
  const prepare = () => {
    if (!getSelection()?.isCollapsed) prepareCopying();
  };
  document.addEventListener('selectionchange', prepare);
  return () => document.removeEventListener('selectionchange', prepare);
}
