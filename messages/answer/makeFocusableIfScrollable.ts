// Browsers differ in whether the keyboard reaches what can only be scrolled, so a block that is wider than its place says so.

const observer =
  typeof ResizeObserver === 'undefined'
    ? undefined
    : new ResizeObserver((entries) => {
        for (const { target } of entries) {
          if (target.scrollWidth > target.clientWidth) target.setAttribute('tabindex', '0');
          else target.removeAttribute('tabindex');
        }
      });

/** A `ref` for elements that scroll sideways. */
export function makeFocusableIfScrollable(element: HTMLElement | null) {
  if (!element) return;
  observer?.observe(element);
  return () => observer?.unobserve(element);
}
