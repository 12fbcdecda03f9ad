// Puts a deleted picture or film out of reach when the user can't undo the deletion any more. Its card stays on the page,
// faded by pictureTile.module.css, until all deleted items leave together.
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useIsDeletionRequested } from '../deleteMedia';
import type { GalleryItem } from '../types';

/** Focuses the card after this one, or else the last card. Leaves out deleted items. */
function focusAnotherCard(card: Element): void {
  const buttons = card.closest('ul')?.querySelectorAll<HTMLElement>('[data-card] > :not([inert]) > button:first-child');
  const others = [...(buttons ?? [])];
  const isAfter = (button: Element) => card.compareDocumentPosition(button) & Node.DOCUMENT_POSITION_FOLLOWING;
  (others.find(isAfter) ?? others.at(-1))?.focus({ preventScroll: true });
}

/** Returns the attributes for the outermost element of an item's card. A card that becomes inert passes the focus on. */
export function useInertWhenDeleted(item: GalleryItem) {
  const ref = useRef<HTMLDivElement>(null);
  const isDeletionRequested = useIsDeletionRequested(item);
  const [inert, setInert] = useState(isDeletionRequested);

  // Not at once: on phones, the undo button disappears now and returns the focus to this card, which then passes it on.
  useEffect(() => {
    const timer = setTimeout(setInert, 0, isDeletionRequested);
    return () => clearTimeout(timer);
  }, [isDeletionRequested]);

  useLayoutEffect(() => {
    if (inert && ref.current?.contains(document.activeElement)) focusAnotherCard(ref.current);
  }, [inert]);

  return { ref, inert };
}
