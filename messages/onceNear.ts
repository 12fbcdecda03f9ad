// Work that waits until the user comes near it.

/** Three screens away: time enough even for a fast wheel. */
const NEAR = '200%';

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
const near = new Map<Element, Arrival>();
/** Elements that were further away when they were first looked at. */
const distant = new WeakSet<Element>();
let isWaiting = false;

/** Acts at once where nothing scrolls. The returned function calls it off. */
export function onceNear(element: Element, act: () => void): () => void {
  const scroller = element.closest('[data-scroller]');
  if (!scroller || typeof IntersectionObserver === 'undefined') {
    act();
    return () => {};
  }
  const observer =
    observers.get(scroller) ?? new IntersectionObserver(noteArrivals, { root: scroller, rootMargin: NEAR });
  observers.set(scroller, observer);
  actions.set(element, act);
  observer.observe(element);
  return () => {
    observer.unobserve(element);
    near.delete(element);
  };
}

function noteArrivals(entries: IntersectionObserverEntry[], observer: IntersectionObserver): void {
  for (const { isIntersecting, target, time } of entries) {
    near.delete(target);
    if (isIntersecting) near.set(target, { observer, time: distant.has(target) ? time : 0 });
    else distant.add(target);
  }
  if (!isWaiting) actOnLatest();
}

/** One at a time: while the page draws, it can't tell where the user has gone meanwhile. */
function actOnLatest(): void {
  const [element, arrival] = [...near].at(-1) ?? [];
  isWaiting = element !== undefined;
  if (!element || !arrival) return;
  const restMs = arrival.time + PASSED_MS - performance.now();
  if (restMs > 0) return void setTimeout(actOnLatest, restMs);
  near.delete(element);
  arrival.observer.unobserve(element);
  actions.get(element)?.();
  if ('requestIdleCallback' in window) requestIdleCallback(actOnLatest, { timeout: LONGEST_WAIT_MS });
  else setTimeout(actOnLatest, 50);
}
