// Work that waits until the user comes near it.

/** Three screens away: time enough even for a fast wheel. */
const NEAR = '200%';

/** One observer for each list: each has its price in every frame. */
const observers = new WeakMap<Element, IntersectionObserver>();
const actions = new WeakMap<Element, () => void>();

/** Acts at once where nothing scrolls. The returned function calls it off. */
export function onceNear(element: Element, act: () => void): () => void {
  const scroller = element.closest('[data-scroller]');
  if (!scroller || typeof IntersectionObserver === 'undefined') {
    act();
    return () => {};
  }
  const observer =
    observers.get(scroller) ?? new IntersectionObserver(actOnArrivals, { root: scroller, rootMargin: NEAR });
  observers.set(scroller, observer);
  actions.set(element, act);
  observer.observe(element);
  return () => observer.unobserve(element);
}

function actOnArrivals(entries: IntersectionObserverEntry[], observer: IntersectionObserver): void {
  for (const { isIntersecting, target } of entries) {
    if (!isIntersecting) continue;
    observer.unobserve(target);
    actions.get(target)?.();
  }
}
