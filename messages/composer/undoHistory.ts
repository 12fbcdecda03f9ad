// Undo and redo in the message field, limited to what was typed since the program last set its text. The browser's own
// history reaches further back: it would restore the text of another chat, or a question that was sent long ago.
import { isCommandKey } from '~/foundation/ui/commandKey';

interface TextChange {
  at: number;
  removed: string;
  added: string;
}

interface UndoHistory {
  /** The text after the last recorded change. What was typed since then becomes the next change. */
  text: string;
  past: TextChange[];
  future: TextChange[];
}

const undoHistories = new WeakMap<HTMLTextAreaElement, UndoHistory>();

/** Starts a new history, so that no earlier text of the field can come back. */
export function resetUndoHistory(area: HTMLTextAreaElement): void {
  if (!undoHistories.has(area)) addUndoListeners(area);
  undoHistories.set(area, { text: area.value, past: [], future: [] });
}

/** Consecutive events of these types make one undo step: the letters of a word, or all that a held key deletes. */
const JOINED = new Set(['insertText', 'deleteContentBackward', 'deleteContentForward']);
const endsStep = ({ data }: InputEvent) => data !== null && !/^\S$/u.test(data);

function addUndoListeners(area: HTMLTextAreaElement): void {
  let previous: InputEvent | undefined;

  area.addEventListener('beforeinput', (event) => {
    const { inputType, isComposing } = event;
    // The user has chosen "Undo" in a menu, or has shaken the phone.
    if (inputType === 'historyUndo' || inputType === 'historyRedo') {
      event.preventDefault();
      if (document.activeElement === area) undoOrRedo(area, inputType);
      return;
    }
    const isJoined = inputType === previous?.inputType && JOINED.has(inputType) && !endsStep(previous);
    const isSelected = area.selectionStart !== area.selectionEnd;
    if (!isComposing && (!isJoined || isSelected)) recordTextChange(area);
    previous = event;
  });
  area.addEventListener('compositionstart', () => recordTextChange(area));

  area.addEventListener('keydown', (event) => {
    const isBack = isCommandKey(event, 'z');
    const isForth = isCommandKey(event, 'z', true) || isCommandKey(event, 'y');
    // The same keys can also restore something deleted, such as a chat. In that case the event is already handled, and
    // the text stays as it is.
    if (!(isBack || isForth) || event.defaultPrevented || event.isComposing) return;
    event.preventDefault();
    undoOrRedo(area, isBack ? 'historyUndo' : 'historyRedo');
  });
}

function recordTextChange(area: HTMLTextAreaElement): void {
  const steps = undoHistories.get(area);
  const { value } = area;
  if (!steps || steps.text === value) return;
  steps.past.push(findTextChange(steps.text, value));
  steps.text = value;
  steps.future = [];
}

function findTextChange(before: string, after: string): TextChange {
  const shorter = Math.min(before.length, after.length);
  let at = 0;
  while (at < shorter && before[at] === after[at]) at += 1;
  // Two different emojis may begin with the same half of a surrogate pair. The change must then begin before this half,
  // because the caret can't stand between two halves.
  if (/[\uD800-\uDBFF]/.test(before[at - 1] ?? '')) at -= 1;
  let rest = 0;
  while (rest < shorter - at && before.at(-1 - rest) === after.at(-1 - rest)) rest += 1;
  return { at, removed: before.slice(at, before.length - rest), added: after.slice(at, after.length - rest) };
}

function undoOrRedo(area: HTMLTextAreaElement, inputType: 'historyUndo' | 'historyRedo'): void {
  recordTextChange(area);
  const steps = undoHistories.get(area);
  const isBack = inputType === 'historyUndo';
  const step = isBack ? steps?.past.pop() : steps?.future.pop();
  if (!steps || !step) return;
  (isBack ? steps.future : steps.past).push(step);
  const [gone, back] = isBack ? [step.added, step.removed] : [step.removed, step.added];
  const before = steps.text.slice(0, step.at) + back;
  steps.text = before + steps.text.slice(step.at + gone.length);
  showChange(area, before, steps.text);
  area.dispatchEvent(new InputEvent('input', { bubbles: true, inputType }));
}

/** In pixels: the height of a field with one line. */
const LINE_HEIGHT = 56;

/** Moves the caret behind the change and scrolls it into view. Browsers do that only for text that the user types. */
function showChange(area: HTMLTextAreaElement, before: string, text: string): void {
  const { scrollTop } = area;
  area.value = before;
  const caretBottom = area.scrollHeight;
  area.value = text;
  area.setSelectionRange(before.length, before.length);
  area.scrollTop = Math.max(caretBottom - area.clientHeight, Math.min(scrollTop, caretBottom - LINE_HEIGHT));
}
