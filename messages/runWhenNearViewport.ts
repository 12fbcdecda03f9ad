// Delays the work on an element until the user has scrolled near it.

/** Two list heights beyond the visible part: enough time to draw the element even if the user scrolls fast. */
const VIEWPORT_MARGIN = '200%';

/** Limits the wait for an idle moment, because a page with a growing answer is never idle. */
const LONGEST_WAIT_MS = 200;

/** One observer for each list, because every observer costs time in each frame. */
const observers = new WeakMap<Element, IntersectionObserver>();
const actions = new WeakMap<Element, () => void>();

/**
 * The wait before drawing an element that has come near. If the user only scrolls past the element, it is far away
 * again by then, and isn't drawn.
 */
const PASSED_MS = 100;

interface Arrival {
  observer: IntersectionObserver;
  time: number;
}

/** The elements near the visible part, in the order in which they came near. */
const nearElements = new Map<Element, Arrival>();
/** Elements that were far away at some time. When they come near, they wait for `PASSED_MS`. All others don't wait. */
const distant = new WeakSet<Element>();
let isWaiting = false;

/**
 * Calls `act` one time: when the element is near the visible part of its list, or immediately if it is in no list.
 * Returns a function that cancels the call.
 */
export function runWhenNearViewport(element: Element, act: () => void): () => void {
  const scroller = element.closest('[data-scroller]');
  if (!scroller || typeof IntersectionObserver === 'undefined') {
    act();
    return () => {};
  }
  const observer =
    observers.get(scroller) ??
    new IntersectionObserver(onIntersection, { root: scroller, rootMargin: VIEWPORT_MARGIN });
  observers.set(scroller, observer);
  actions.set(element, act);
  observer.observe(element);
  return () => {
    observer.unobserve(element);
    nearElements.delete(element);
  };
}

function onIntersection(entries: IntersectionObserverEntry[], observer: IntersectionObserver): void {
  for (const { isIntersecting, target, time } of entries) {
    nearElements.delete(target);
    if (isIntersecting) nearElements.set(target, { observer, time: distant.has(target) ? time : 0 });
    else distant.add(target);
  }
  if (!isWaiting) runLatestAction();
}

/**
 * Runs the action of the element that came near last, and the next action after a pause. Without pauses, the page
 * couldn't notice that the user scrolls on, because it can't notice any scrolling while it draws.
 */
function runLatestAction(): void {
  const [element, arrival] = [...nearElements].at(-1) ?? [];
  isWaiting = element !== undefined;
  if (!element || !arrival) return;
  const restMs = arrival.time + PASSED_MS - performance.now();
  if (restMs > 0) return void setTimeout(runLatestAction, restMs);
  nearElements.delete(element);
  arrival.observer.unobserve(element);
  actions.get(element)?.();
  if ('requestIdleCallback' in window) requestIdleCallback(runLatestAction, { timeout: LONGEST_WAIT_MS });
  else setTimeout(runLatestAction, 50);
}
