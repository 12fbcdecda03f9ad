// Work that waits until the user comes near it.

/** Three screens away: time enough even for a fast wheel. */
const VIEWPORT_MARGIN = '200%';

/** For a page that never rests, such as one with a growing answer. */
const LONGEST_WAIT_MS = 200;

/** One observer for each list: each has its price in every frame. */
const observers = new WeakMap<Element, IntersectionObserver>();
const actions = new WeakMap<Element, () => void>();

/** What the user only passes is gone again before that. */
const PASSED_MS = 100;

interface Arrival {
  observer: IntersectionObserver;
  time: number;
}

/** In the order in which they came near. */
const nearElements = new Map<Element, Arrival>();
/** Elements that were further away when they were first looked at. */
const distant = new WeakSet<Element>();
let isWaiting = false;

/** Acts at once where nothing scrolls. The returned function calls it off. */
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

/** One at a time: while the page draws, it can't tell where the user has gone meanwhile. */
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
