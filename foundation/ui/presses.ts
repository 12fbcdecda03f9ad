// Whoever double-clicks, or holds a key for a moment too long, means what he has pressed first. What has come there since
// hears nothing of the rest.

const CONTROL = 'a, button, input, select, textarea, summary';

/**
 * The next press would take back what the first one has opened or chosen. In a field a double click marks a word. A switch
 * that tells no state, but is named after what it leads to, carries a mark.
 */
const SWITCH =
  '[data-switch], [aria-haspopup="menu"], [type="checkbox"], :not(input):is([aria-expanded], [aria-pressed], [aria-checked])';

/** Pressed again so soon, a key still means the same. Browsers count the clicks of a mouse by the system's own measure. */
const IMPATIENCE_MS = 500;

/** In pixels. */
const HAND_TREMOR = 5;

/** What was pressed, as it stood then. */
interface Pressed {
  element: Element;
  isControl: boolean;
  name: string;
  parent: Element | null;
}

const nameOf = (element: Element) => element.getAttribute('aria-label') ?? element.textContent;

function pressedAt({ target }: Event): Pressed | undefined {
  if (!(target instanceof Element)) return;
  const control = target.closest('label')?.control ?? target.closest(CONTROL);
  const element = control ?? target;
  return { element, isControl: control !== null, name: nameOf(element), parent: element.parentElement };
}

/** A control stays itself when it is drawn anew in its place. Of a text the next word may be hit. */
function isSame(one: Pressed, other: Pressed): boolean {
  if (one.element === other.element) return true;
  if (one.isControl !== other.isControl) return false;
  if (one.isControl) return !one.element.isConnected && one.parent === other.parent && one.name === other.name;
  return one.element.contains(other.element) || other.element.contains(one.element);
}

function swallow(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}

/** Since the last single click, the newest last. A button that is asleep tells of no more than the pointer. */
let presses: (Pressed | undefined)[] = [];
let lastPointer: PointerEvent | undefined;

function hearPointer(event: PointerEvent): void {
  lastPointer = event;
  presses.push(pressedAt(event));
  lastKey = undefined;
}

/** Something has come under a mouse that rests where it has pressed, which didn't come near it. */
export const isResting = ({ clientX, clientY, timeStamp }: MouseEvent): boolean =>
  lastPointer !== undefined &&
  timeStamp - lastPointer.timeStamp < IMPATIENCE_MS &&
  Math.hypot(clientX - lastPointer.clientX, clientY - lastPointer.clientY) < HAND_TREMOR;

function hearMouse(event: MouseEvent): void {
  if (event.type === 'mousedown' && event.detail === 1) presses = presses.slice(-1);
  // A finger that taps twice does so on purpose, or zooms.
  if (event.detail < 2 || lastPointer?.pointerType === 'touch') return;
  const first = presses.at(-event.detail);
  const next = pressedAt(event);
  if (!first || !next) return;
  if (!isSame(first, next) || next.element.matches(SWITCH)) swallow(event);
}

let lastKey: { pressed: Pressed; time: number } | undefined;

const isPressKey = ({ key }: KeyboardEvent) => key === 'Enter' || key === ' ';

function hearKey(event: KeyboardEvent): void {
  const pressed = pressedAt(event);
  // With any other key the user goes on by himself. During a composition Enter only confirms the characters.
  if (!pressed || !isPressKey(event) || event.isComposing) {
    lastKey = undefined;
    return;
  }
  const isMore = lastKey && (event.repeat || event.timeStamp - lastKey.time < IMPATIENCE_MS);
  lastKey = { pressed: (isMore && lastKey?.pressed) || pressed, time: event.timeStamp };
  // Only Enter presses again while it is held.
  const isHeld = event.repeat && event.key === 'Enter';
  if (!isSame(lastKey.pressed, pressed) || (isHeld && pressed.element.matches(SWITCH))) swallow(event);
}

/** The blank presses a button as it is let go. */
function hearKeyEnd(event: KeyboardEvent): void {
  const pressed = pressedAt(event);
  if (lastKey && pressed && isPressKey(event) && !isSame(lastKey.pressed, pressed)) swallow(event);
}

/** Whoever has written or pasted something since goes on by himself. What the two keys write themselves is no such sign. */
function hearInput({ data, inputType }: InputEvent): void {
  if (data !== ' ' && inputType !== 'insertLineBreak') lastKey = undefined;
}

/** Before anything else hears a press. */
export function watchPresses(): void {
  window.addEventListener('pointerdown', hearPointer, true);
  window.addEventListener('mousedown', hearMouse, true);
  window.addEventListener('click', hearMouse, true);
  window.addEventListener('keydown', hearKey, true);
  window.addEventListener('keyup', hearKeyEnd, true);
  window.addEventListener('input', (event) => hearInput(event as InputEvent), true);
}
