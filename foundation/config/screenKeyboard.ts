// Tells whether the user of a tablet types on the screen or on a real keyboard. No browser says so, and the user agents
// of iPads and large Android tablets name a computer.

/** In pixels. The keyboard on the screen is higher. With a real keyboard, an iPad shows only a bar of about 55 pixels. */
const MIN_KEYBOARD_HEIGHT = 150;

/** Tells whether the user mainly uses their fingers. False on a laptop that also has a touch screen. */
export const hasCoarsePointer = (): boolean =>
  typeof window !== 'undefined' && window.matchMedia('(pointer: coarse)').matches;

/** Returns how much of the page's height the keyboard covers. */
function measureCoveredHeight(): number {
  const { clientWidth, clientHeight } = document.documentElement;
  const { width, height } = window.visualViewport ?? { width: clientWidth, height: clientHeight };
  // Zooming with two fingers shrinks the visible part, too, but its width as much as its height.
  return clientHeight - (height * clientWidth) / width;
}

let isRealKeyboardInUse = false;

/**
 * Android's keyboards on the screen send no `code`. Neither does Chrome when it fills in a form. The iPad's keyboard on
 * the screen sends one, but the page then sees less of its height.
 */
function onKeyDown({ code }: KeyboardEvent): void {
  isRealKeyboardInUse = Boolean(code) && measureCoveredHeight() < MIN_KEYBOARD_HEIGHT;
}

// On `window` and in the capture phase, so that all other listeners already know which keyboard the key belongs to.
if (typeof window !== 'undefined') window.addEventListener('keydown', onKeyDown, true);

/** Tells whether a tablet's user types on the screen. Until the first key press, that is assumed. */
export const isScreenKeyboardLikely = (): boolean => hasCoarsePointer() && !isRealKeyboardInUse;
