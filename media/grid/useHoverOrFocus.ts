// A card shows what can be done with it while the mouse rests on it or the keyboard is at work in it.
import { type FocusEvent, type PointerEvent, useState } from 'react';

export function useHoverOrFocus() {
  const [hasMouse, setHasMouse] = useState(false);
  const [hasKeyboard, setHasKeyboard] = useState(false);
  const seeMouse = ({ pointerType }: PointerEvent) => setHasMouse(pointerType === 'mouse');
  return {
    isHoveredOrFocused: hasMouse || hasKeyboard,
    /** For the card's outermost element. */
    hoverAndFocusHandlers: {
      onPointerEnter: seeMouse,
      // A dialog that covered the card has gone: the mouse is on it without having entered.
      onPointerMove: seeMouse,
      onPointerLeave: () => setHasMouse(false),
      onFocus: ({ target }: FocusEvent) => setHasKeyboard(target.matches(':focus-visible')),
      onBlur({ currentTarget, relatedTarget }: FocusEvent) {
        if (!currentTarget.contains(relatedTarget)) setHasKeyboard(false);
      },
    },
  };
}
