// A text area that is as high as its text. The browser does it where it can; elsewhere a hidden copy of the text
// stretches the box, so that no script ever measures the page.
import { resetUndoHistory } from './undoHistory';

/** More than the highest box shows. The whole of a long text would be laid out twice at each key. */
const LONGEST_COPY = 4000;

/** The box around the area carries the copy: see `.field` in Composer.module.css. */
export function fitFieldHeight(area: HTMLTextAreaElement): void {
  // Drawn by hand for a text that is gone.
  if (!area.value) area.style.height = '';
  if (window.CSS?.supports?.('field-sizing', 'content')) return;
  if (area.parentElement) area.parentElement.dataset.text = area.value.slice(0, LONGEST_COPY);
}

export function setFieldText(area: HTMLTextAreaElement, text: string): void {
  const { value, selectionStart, selectionEnd, selectionDirection } = area;
  if (value === text) return;
  area.value = text;
  resetUndoHistory(area);
  fitFieldHeight(area);
  // What comes back above the words that are being typed leaves the caret among them. Elsewhere Safari would take the focus.
  if (!value || !text.endsWith(value) || document.activeElement !== area) return;
  const above = area.value.length - value.length;
  area.setSelectionRange(selectionStart + above, selectionEnd + above, selectionDirection);
}
