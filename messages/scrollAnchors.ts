// Finds what the user reads at a list's upper edge, and measures how far it has moved.

/** An element at the list's upper edge, with its place when it was measured. */
export interface Anchor {
  element: Element;
  top: number;
  height: number;
  /** From the list's upper edge down to the element's top; negative if the element begins above that edge. */
  distance: number;
  listWidth: number;
}

/** Measures where an element is, on the screen and in its list. */
export function measureAnchor(element: Element, list: Element): Anchor {
  const { top, height } = element.getBoundingClientRect();
  return { element, top, height, distance: top - list.getBoundingClientRect().top, listWidth: list.clientWidth };
}

/** Returns whether the element is still where it was when it was measured. */
export const isInPlace = ({ element, top }: Anchor) => Math.abs(element.getBoundingClientRect().top - top) < 1;

/**
 * Returns how far the line at the upper edge has moved because the list got another width, which breaks the text into
 * other lines.
 */
export function measureShiftAfterResize({ element, height, distance }: Anchor, list: Element): number {
  const now = measureAnchor(element, list);
  return now.distance - (distance < 0 ? (distance * now.height) / (height || 1) : distance);
}

/** In pixels: the gap between two paragraphs is never larger than this. */
const LARGEST_GAP = 48;

/**
 * Returns the elements at the list's upper edge, the innermost first: the element that the user reads there, and all
 * elements around it up to the message. If an inner element is replaced later, the next one serves as the anchor.
 * Anchors are elements and not lines, because the text breaks into other lines when a phone is rotated.
 */
export function findAnchors(list: Element): Anchor[] {
  const { left, width, top } = list.getBoundingClientRect();
  const found = document.elementFromPoint(left + width / 2, top + 1);
  const message = found?.closest('[data-message-id]');
  if (!found || !message) return [];
  // If the list's upper edge is between two paragraphs, the user reads the lower one, which is `next`.
  const next = [...found.children].find((child) => child.getBoundingClientRect().bottom > top + 1);
  // If `next` begins more than `LARGEST_GAP` below the list's upper edge, it is only a part of a paragraph, such as a
  // bold word. Then the user reads the paragraph itself, which is `found`.
  const isNear = next && next.getBoundingClientRect().top < top + LARGEST_GAP;
  const anchors: Anchor[] = [];
  for (
    let element = isNear ? next : found;
    element !== message.parentElement;
    element = element.parentElement as Element
  ) {
    anchors.push(measureAnchor(element, list));
  }
  return anchors;
}
