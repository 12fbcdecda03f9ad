// Blocks accidental presses. When users double-click, or hold a key too long, they mean only the element that they
// pressed first. If another element has appeared in its place, it must not get the second click or the repeats.

const CONTROL = 'a, button, input, select, textarea, summary';

/**
 * Controls that ignore the second press of a double press, because it would undo the first press (on a checkbox) or
 * repeat it (on a Back button). Text fields aren't among them, because a double click selects a word there.
 * `data-switch` marks controls that the other selectors don't match.
 */
const SWITCH =
  '[data-once], [data-switch], [aria-haspopup="menu"], [type="checkbox"], :not(input):is([aria-expanded], [aria-pressed], [aria-checked])';

/**
 * The longest time between two presses that count as a double press. It applies to keys, and to controls with the
 * attribute `data-once` (see `blockRepeatedClick`). Other double clicks are recognised by the browser (`event.detail`),
 * which uses the time that is set in the operating system.
 */
export const IMPATIENCE_MS = 500;

/**
 * After a key press was blocked, further quick presses are blocked for at most this long, because a user who goes on
 * pressing the key means it. While the user holds the key down, there is no such limit.
 */
const INSISTENCE_MS = 1000;

/** In pixels. A hand that rests on the mouse moves the pointer less than this. */
export const HAND_TREMOR = 5;

/** In pixels. The two taps of a double tap are closer together than this. */
const DOUBLE_TAP_RADIUS = 30;

/** The pressed element, with its name and parent at that moment: both may be different at the next press. */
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

/**
 * Tells whether two presses hit the same element. If React has replaced a control, the new element counts as the same
 * if it has the same name and parent. In a text, a paragraph and a bold word inside it count as the same, too.
 */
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

/**
 * What the user has pressed in the current series of quick clicks, the newest last. Recorded at 'pointerdown', because
 * a press on a disabled button counts, too, and such a button fires no mouse events.
 */
let presses: (Pressed | undefined)[] = [];
let lastPointer: PointerEvent | undefined;

/** Tells whether a press or movement follows the last press within a moment, and at most this many pixels beside it. */
const isAtRecentPress = ({ clientX, clientY, timeStamp }: MouseEvent, distance: number): boolean =>
  lastPointer !== undefined &&
  timeStamp - lastPointer.timeStamp < IMPATIENCE_MS &&
  Math.hypot(clientX - lastPointer.clientX, clientY - lastPointer.clientY) < distance;

/** Returns the pressed dialog. All layers behind dialogs, which close them, count as one more dialog. */
const dialogAround = ({ target }: Event) => (target as Element).closest('[role="dialog"], [data-portal]');

/** True from the second of several quick taps at the same place until its click. */
let isRepeatedTap = false;
/** What the first of these taps has pressed, and the dialog that contained it. The dialog is null on the page itself. */
let firstTapped: Pressed | undefined;
let firstTappedDialog: Element | null = null;

/** Tells whether the first tap has opened or closed a dialog, or has replaced the pressed control by another one. */
function hasFirstTapReplacedTarget(event: MouseEvent): boolean {
  if (dialogAround(event) !== firstTappedDialog) return true;
  const next = pressedAt(event);
  if (!firstTapped || !next || firstTapped.element.isConnected || isSame(firstTapped, next)) return false;
  // When an attached file is removed, the next one moves into its place. The user often wants to remove that one, too.
  return ![firstTapped, next].every(({ element }) => element.matches('[data-remove-file]'));
}

function onPointerDown(event: PointerEvent): void {
  isRepeatedTap = event.pointerType === 'touch' && isAtRecentPress(event, DOUBLE_TAP_RADIUS);
  if (!isRepeatedTap) {
    firstTapped = pressedAt(event);
    firstTappedDialog = dialogAround(event);
  }
  lastPointer = event;
  presses.push(pressedAt(event));
  lastKey = undefined;
}

/**
 * Tells whether the mouse is still where the user has just clicked. Then an element under the mouse has only appeared
 * there, and the user hasn't moved the mouse to it.
 */
export const isMouseAtRecentPress = (event: MouseEvent): boolean => isAtRecentPress(event, HAND_TREMOR);

function onMouseDownOrClick(event: MouseEvent): void {
  if (event.type === 'mousedown' && event.detail === 1) presses = presses.slice(-1);
  if (lastPointer?.pointerType === 'touch') {
    // Other quick taps are intended. `detail` is 0 if code has clicked.
    if (isRepeatedTap && event.detail > 0 && hasFirstTapReplacedTarget(event)) swallow(event);
    if (event.type === 'click') isRepeatedTap = false;
    return;
  }
  if (event.detail < 2) return;
  const first = presses.at(-event.detail);
  const next = pressedAt(event);
  if (!first || !next) return;
  if (!isSame(first, next) || next.element.matches(SWITCH)) swallow(event);
}

let lastOnce: { element: Element; time: number } | undefined;

/**
 * Blocks the second of two quick clicks on a control with the attribute `data-once`. Most of these controls order, send
 * or delete something. The clicks can come from the mouse, a key or a finger. The second click is also blocked if a new
 * `data-once` control has replaced the first one.
 */
function blockRepeatedClick(event: MouseEvent): void {
  const element = pressedAt(event)?.element;
  if (!element?.matches('[data-once]')) return;
  const isMore = lastOnce && event.timeStamp - lastOnce.time < IMPATIENCE_MS;
  if (isMore && (lastOnce?.element === element || !lastOnce?.element.isConnected)) swallow(event);
  else lastOnce = { element, time: event.timeStamp };
}

/** The last press of Enter or Space. `firstBlockedAt` is infinite if no press was blocked. */
let lastKey: { pressed: Pressed; time: number; firstBlockedAt: number } | undefined;

/**
 * Returns whether a key event counts as a press of a control. Enter counts, and so does Space outside of text fields.
 * In a text field, Space types a character. But if Space repeats there, it counts, too, because the user may have
 * pressed it before the field got the focus.
 */
const isPressKey = ({ key, repeat, target }: KeyboardEvent) =>
  key === 'Enter' || (key === ' ' && (repeat || !(target as Element).matches(':read-write')));

function onKeyDown(event: KeyboardEvent): void {
  const pressed = pressedAt(event);
  // After any other key, the next press is intended. In an input method, Enter only confirms characters.
  if (!pressed || !isPressKey(event) || event.isComposing) {
    lastKey = undefined;
    return;
  }
  const { repeat, timeStamp: time } = event;
  const isMore =
    lastKey && (repeat || (time - lastKey.time < IMPATIENCE_MS && time - lastKey.firstBlockedAt < INSISTENCE_MS));
  lastKey = { pressed, firstBlockedAt: Number.POSITIVE_INFINITY, ...(isMore && lastKey), time };
  // A held Enter key presses a button again and again. A held Space key doesn't.
  const isHeld = repeat && event.key === 'Enter';
  if (isSame(lastKey.pressed, pressed) && !(isHeld && pressed.element.matches(SWITCH))) return;
  lastKey.firstBlockedAt = Math.min(lastKey.firstBlockedAt, time);
  swallow(event);
}

/**
 * Blocks the release of Space if another element has got the focus since the key was pressed. Otherwise the release
 * would press that element, if it is a button.
 */
function onKeyUp(event: KeyboardEvent): void {
  const pressed = pressedAt(event);
  if (lastKey && pressed && isPressKey(event) && !isSame(lastKey.pressed, pressed)) swallow(event);
}

/**
 * Forgets the last key press and the last click on a `data-once` control when the user types or pastes, because the
 * next press is then intended. A line break doesn't count as typing, because a press of Enter may have inserted it.
 */
function onInput({ inputType }: InputEvent): void {
  if (inputType === 'insertLineBreak') return;
  lastKey = undefined;
  lastOnce = undefined;
}

/**
 * Starts to block clicks and key presses that the user didn't intend, such as the second click of a double click if
 * another button has appeared under the mouse.
 */
export function blockAccidentalPresses(): void {
  // The listeners are on `window` and in the capture phase, so they run before all others.
  window.addEventListener('pointerdown', onPointerDown, true);
  window.addEventListener('mousedown', onMouseDownOrClick, true);
  window.addEventListener('click', onMouseDownOrClick, true);
  window.addEventListener('click', blockRepeatedClick, true);
  window.addEventListener('keydown', onKeyDown, true);
  window.addEventListener('keyup', onKeyUp, true);
  window.addEventListener('input', (event) => onInput(event as InputEvent), true);
}
