// What is being read at a list's upper edge, and how far it has moved there.

/** Something at the list's upper edge, and how both lay. */
export interface Anchor {
  element: Element;
  top: number;
  height: number;
  /** From the edge down to where it began. */
  distance: number;
  listWidth: number;
}

export function measureAnchor(element: Element, list: Element): Anchor {
  const { top, height } = element.getBoundingClientRect();
  return { element, top, height, distance: top - list.getBoundingClientRect().top, listWidth: list.clientWidth };
}

export const isInPlace = ({ element, top }: Anchor) => Math.abs(element.getBoundingClientRect().top - top) < 1;

/** How far the line that was read has moved as the list got another width, and the text other lines. */
export function measureShiftAfterResize({ element, height, distance }: Anchor, list: Element): number {
  const now = measureAnchor(element, list);
  return now.distance - (distance < 0 ? (distance * now.height) / (height || 1) : distance);
}

/** No two paragraphs lie further apart. */
const LARGEST_GAP = 48;

/**
 * What is read at the list's upper edge: the line's own element, which stays when a phone is turned, and all around it up
 * to the message. Where an inner one is drawn anew, the next one holds.
 */
export function findAnchors(list: Element): Anchor[] {
  const { left, width, top } = list.getBoundingClientRect();
  const found = document.elementFromPoint(left + width / 2, top + 1);
  const message = found?.closest('[data-message-id]');
  if (!found || !message) return [];
  // Between two paragraphs the next one is read. Within one, the next bold word may stand far below the line.
  const next = [...found.children].find((child) => child.getBoundingClientRect().bottom > top + 1);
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
