// Brings the code that copies answers before anybody copies one: a browser that copies can't wait. Without it, the
// browser copies in its own way.
import type { markupOfAnswer } from './copiedAnswer';

let readMarkup: typeof markupOfAnswer | undefined;

/** For a text that is selected and for a copy button that is pointed at or has the focus. */
export async function prepareCopying(): Promise<void> {
  if (readMarkup) return;
  try {
    const copying = await import('./copiedAnswer');
    readMarkup = copying.markupOfAnswer;
    document.addEventListener('copy', copying.copySelection);
  } catch {
    // No connection: the next one tries again.
  }
}

/** Of the answer that this message shows, if the code has come. */
export const clipboardMarkupOf = (message: Element | null | undefined): string | undefined =>
  message ? readMarkup?.(message) : undefined;

export function prepareCopyingOnSelection(): () => void {
  const prepare = () => {
    if (!getSelection()?.isCollapsed) prepareCopying();
  };
  document.addEventListener('selectionchange', prepare);
  return () => document.removeEventListener('selectionchange', prepare);
}
