// Whoever double-clicks, or holds a key for a moment too long, means what he has pressed first. What has come there since
// hears nothing of the rest.

const CONTROL = 'a, button, input, select, textarea, summary';

/**
 * The next press would take back what the first one has opened or chosen. In a field a double click marks a word. A switch
 * that tells no state, but is named after what it leads to, carries a mark.
 */
const SWITCH =
  '[data-once], [data-switch], [aria-haspopup="menu"], [type="checkbox"], :not(input):is([aria-expanded], [aria-pressed], [aria-checked])';

/** Pressed again so soon, a key still means the same. Browsers count the clicks of a mouse by the system's own measure. */
const IMPATIENCE_MS = 500;

/** Whoever presses on for so long, although nothing happens, means it. */
const INSISTENCE_MS = 1000;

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

function onPointerDown(event: PointerEvent): void {
  lastPointer = event;
  presses.push(pressedAt(event));
  lastKey = undefined;
}

/** Something has come under a mouse that rests where it has pressed, which didn't come near it. */
export const isMouseAtRecentPress = ({ clientX, clientY, timeStamp }: MouseEvent): boolean =>
  lastPointer !== undefined &&
  timeStamp - lastPointer.timeStamp < IMPATIENCE_MS &&
  Math.hypot(clientX - lastPointer.clientX, clientY - lastPointer.clientY) < HAND_TREMOR;

function onMouseDownOrClick(event: MouseEvent): void {
  if (event.type === 'mousedown' && event.detail === 1) presses = presses.slice(-1);
  // A finger that taps twice does so on purpose, or zooms.
  if (event.detail < 2 || lastPointer?.pointerType === 'touch') return;
  const first = presses.at(-event.detail);
  const next = pressedAt(event);
  if (!first || !next) return;
  if (!isSame(first, next) || next.element.matches(SWITCH)) swallow(event);
}

let lastOnce: { element: Element; time: number } | undefined;

/**
 * What costs something, or throws it away, carries a mark. Pressed twice so soon it is meant once, by key and by finger,
 * too. The same goes for its like that has come into its place.
 */
function blockRepeatedClick(event: MouseEvent): void {
  const element = pressedAt(event)?.element;
  if (!element?.matches('[data-once]')) return;
  const isMore = lastOnce && event.timeStamp - lastOnce.time < IMPATIENCE_MS;
  if (isMore && (lastOnce?.element === element || !lastOnce?.element.isConnected)) swallow(event);
  else lastOnce = { element, time: event.timeStamp };
}

/** `swallowed` is when that began. */
let lastKey: { pressed: Pressed; time: number; swallowed: number } | undefined;

/** In a text a blank is a letter, unless it has been held since before. */
const isPressKey = ({ key, repeat, target }: KeyboardEvent) =>
  key === 'Enter' || (key === ' ' && (repeat || !(target as Element).matches(':read-write')));

function onKeyDown(event: KeyboardEvent): void {
  const pressed = pressedAt(event);
  // With any other key the user goes on by himself. During a composition Enter only confirms the characters.
  if (!pressed || !isPressKey(event) || event.isComposing) {
    lastKey = undefined;
    return;
  }
  const { repeat, timeStamp: time } = event;
  const isMore =
    lastKey && (repeat || (time - lastKey.time < IMPATIENCE_MS && time - lastKey.swallowed < INSISTENCE_MS));
  lastKey = { pressed, swallowed: Number.POSITIVE_INFINITY, ...(isMore && lastKey), time };
  // Only Enter presses again while it is held.
  const isHeld = repeat && event.key === 'Enter';
  if (isSame(lastKey.pressed, pressed) && !(isHeld && pressed.element.matches(SWITCH))) return;
  lastKey.swallowed = Math.min(lastKey.swallowed, time);
  swallow(event);
}

/** The blank presses a button as it is let go. */
function onKeyUp(event: KeyboardEvent): void {
  const pressed = pressedAt(event);
  if (lastKey && pressed && isPressKey(event) && !isSame(lastKey.pressed, pressed)) swallow(event);
}

/** Whoever has written or pasted something since goes on by himself. The line that Enter itself begins is no such sign. */
function onInput({ inputType }: InputEvent): void {
  if (inputType === 'insertLineBreak') return;
  lastKey = undefined;
  lastOnce = undefined;
}

/** Before anything else hears a press. */
export function blockAccidentalPresses(): void {
  window.addEventListener('pointerdown', onPointerDown, true);
  window.addEventListener('mousedown', onMouseDownOrClick, true);
  window.addEventListener('click', onMouseDownOrClick, true);
  window.addEventListener('click', blockRepeatedClick, true);
  window.addEventListener('keydown', onKeyDown, true);
  window.addEventListener('keyup', onKeyUp, true);
  window.addEventListener('input', (event) => onInput(event as InputEvent), true);
}
