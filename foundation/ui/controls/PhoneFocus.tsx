// Moves the focus on phones when the pressed button has disappeared and nothing has the focus. Otherwise a screen reader
// would lose its place, because no text field takes the focus there.
import { useEffect } from 'react';
import { isMobileDevice } from '~/foundation/config/platformInfo';
import { findUppermost } from './dialogFocus';
import { isFocusLost } from './restoreFocus';

/** In milliseconds. After the pressed button has disappeared, other code may move the focus first. */
const FOCUS_DELAY_MS = 100;

/** In milliseconds. If the pressed button disappears later than this, the user has already moved on. */
const LONGEST_STEP_MS = 10_000;

/** Tells whether an element can't get the focus, because it is inert, removed, or hidden by `display: none`. */
const isHidden = (element: Element) => element.closest('[inert]') || !element.getClientRects().length;

/**
 * Returns the first heading or list of messages in an element. In the list of messages, returns the heading of the last
 * message. The heading of an answer that hasn't begun doesn't count, because it disappears soon.
 */
function findLandmark(place: HTMLElement): HTMLElement | undefined {
  const isAmongMessages = place.closest('[data-scroller]');
  return [...place.querySelectorAll<HTMLElement>(isAmongMessages ? '[data-message-id] h2' : 'h1, h2, [data-scroller]')]
    .filter((landmark) => !isHidden(landmark))
    .at(isAmongMessages ? -1 : 0);
}

/**
 * Focuses the heading or list of messages that is nearest to a removed button. `places` are the button and the elements
 * around it. If a dialog is open, the focus stays in the topmost one. If there is nothing better, this dialog gets the
 * focus, or the page's content. Returns the focused element.
 */
function focusLandmark(places: readonly HTMLElement[]): HTMLElement | undefined {
  const uppermost = findUppermost();
  const place = places.find((place) => uppermost.contains(place) && findLandmark(place)) ?? uppermost;
  const landmark = findLandmark(place) ?? place.querySelector('main') ?? place;
  if (landmark === document.body || !isFocusLost()) return;
  if (!landmark.hasAttribute('tabindex')) {
    landmark.tabIndex = -1;
    // Otherwise each later tap on the page's content would focus it. When the user only leaves the browser, the element
    // stays the active one and must keep the focus.
    landmark.onblur = () => document.activeElement !== landmark && landmark.removeAttribute('tabindex');
  }
  // The user hasn't moved the focus, so there is no ring until they press a key.
  landmark.style.outline = 'none';
  document.addEventListener('keydown', () => landmark.style.removeProperty('outline'), { once: true });
  landmark.focus({ preventScroll: true });
  return landmark;
}

function watchPresses(): () => void {
  let places: HTMLElement[] = [];
  let pressedAt = 0;
  const observer = new MutationObserver(() => {
    const isLate = performance.now() - pressedAt > LONGEST_STEP_MS;
    if (!isLate && places[0] && !isHidden(places[0])) return;
    observer.disconnect();
    if (!isLate) setTimeout(moveFocus, FOCUS_DELAY_MS);
  });
  function moveFocus() {
    const landmark = focusLandmark(places);
    // A new question is rendered again when the service has stored it. Then its heading needs the focus again.
    if (landmark) watch(landmark);
  }
  function watch(element: HTMLElement) {
    places = [];
    for (let place: HTMLElement | null = element; place; place = place.parentElement) places.push(place);
    observer.observe(document.body, { childList: true, subtree: true, attributeFilter: ['inert'] });
  }
  const onClick = ({ target }: Event) => {
    const button = isMobileDevice() && (target as Element).closest<HTMLElement>('a, button');
    if (!button) return;
    pressedAt = performance.now();
    watch(button);
  };
  document.addEventListener('click', onClick, true);
  return () => {
    document.removeEventListener('click', onClick, true);
    observer.disconnect();
  };
}

/** Watches the presses for as long as the page is open. Only phones and tablets load this component. */
export default function PhoneFocus() {
  useEffect(watchPresses, []);
  return null;
}
