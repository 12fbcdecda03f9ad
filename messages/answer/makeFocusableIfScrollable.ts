// Lets the keyboard focus a block while it is too wide for its place, so that the user can scroll it. Only some
// browsers do that themselves.

const observer =
  typeof ResizeObserver === 'undefined'
    ? undefined
    : new ResizeObserver((entries) => {
        for (const { target } of entries) {
          if (target.scrollWidth > target.clientWidth) target.setAttribute('tabindex', '0');
          else target.removeAttribute('tabindex');
        }
      });

/** A `ref` that lets the keyboard focus an element while the element is too wide for its place. */
export function makeFocusableIfScrollable(element: HTMLElement | null) {
  if (!element) return;
  observer?.observe(element);
  return () => observer?.unobserve(element);
}
