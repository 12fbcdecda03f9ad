// Makes a text area as high as its text. Browsers with `field-sizing` do that themselves. In other browsers a hidden
// copy of the text stretches the box, so that no script has to measure the page.
import { resetUndoHistory } from './undoHistory';

/**
 * Limits the copy of the text to more characters than the highest field can show. A longer copy would slow down typing,
 * because the browser lays out the whole copy again at each key press.
 */
const LONGEST_COPY = 4000;

/**
 * Adapts the field's height to its text. Browsers that can't do this themselves need a copy of the text in an attribute
 * of the parent element: see `.field` in Composer.module.css.
 */
export function fitFieldHeight(area: HTMLTextAreaElement): void {
  // Reset the height that the user has set by dragging, because the field is empty now.
  if (!area.value) area.style.height = '';
  if (window.CSS?.supports?.('field-sizing', 'content')) return;
  if (area.parentElement) area.parentElement.dataset.text = area.value.slice(0, LONGEST_COPY);
}

/** Replaces the field's text, starts a new undo history, and adapts the field's height. */
export function setFieldText(area: HTMLTextAreaElement, text: string): void {
  const { value, selectionStart, selectionEnd, selectionDirection } = area;
  if (value === text) return;
  area.value = text;
  resetUndoHistory(area);
  fitFieldHeight(area);
  // Only moves the caret if a text, such as a refused question, was added above what the user is typing. In a field
  // without the focus, the caret isn't moved, because Safari would give that field the focus.
  if (!value || !text.endsWith(value) || document.activeElement !== area) return;
  const above = area.value.length - value.length;
  area.setSelectionRange(selectionStart + above, selectionEnd + above, selectionDirection);
}
