// Tells whether the mouse is on a card, or the keyboard focus is in it. The card shows its buttons then.
import { type FocusEvent, type PointerEvent, useState } from 'react';

/** Tells whether the mouse is on a card or the keyboard focus is in it. Returns the card's event handlers, too. */
export function useHoverOrFocus() {
  const [hasMouse, setHasMouse] = useState(false);
  const [hasKeyboard, setHasKeyboard] = useState(false);
  const seeMouse = ({ pointerType }: PointerEvent) => setHasMouse(pointerType === 'mouse');
  return {
    isHoveredOrFocused: hasMouse || hasKeyboard,
    /** For the card's outermost element. */
    hoverAndFocusHandlers: {
      onPointerEnter: seeMouse,
      // When a dialog above the card closes, the mouse may already be on the card. The browser then sends no enter
      // event, but each movement of the mouse sends a move event.
      onPointerMove: seeMouse,
      onPointerLeave: () => setHasMouse(false),
      onFocus: ({ target }: FocusEvent) => setHasKeyboard(target.matches(':focus-visible')),
      onBlur({ currentTarget, relatedTarget }: FocusEvent) {
        if (!currentTarget.contains(relatedTarget)) setHasKeyboard(false);
      },
    },
  };
}
