// A card shows what can be done with it while the mouse rests on it or the keyboard is at work in it.
import { type FocusEvent, type PointerEvent, useState } from 'react';

export function usePointedAt() {
  const [hasMouse, setHasMouse] = useState(false);
  const [hasKeyboard, setHasKeyboard] = useState(false);
  return {
    isPointedAt: hasMouse || hasKeyboard,
    /** For the card's outermost element. */
    pointing: {
      onPointerEnter: ({ pointerType }: PointerEvent) => setHasMouse(pointerType === 'mouse'),
      onPointerLeave: () => setHasMouse(false),
      onFocus: ({ target }: FocusEvent) => setHasKeyboard(target.matches(':focus-visible')),
      onBlur({ currentTarget, relatedTarget }: FocusEvent) {
        if (!currentTarget.contains(relatedTarget)) setHasKeyboard(false);
      },
    },
  };
}
