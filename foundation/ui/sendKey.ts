import type { KeyboardEvent } from 'react';
import { isMobileDevice } from '~/foundation/config/platformInfo';

/**
 * The key code when an input method handles the key, for example when Enter confirms Japanese characters. In Safari,
 * `nativeEvent.isComposing` is already false then, so only the key code shows that Enter must not send the text.
 */
const COMPOSING_KEY_CODE = 229;

/** Tells whether an input method is composing characters. Enter and Escape then belong to the input method. */
export const isComposing = ({ keyCode, nativeEvent }: KeyboardEvent): boolean =>
  nativeEvent.isComposing || keyCode === COMPOSING_KEY_CODE;

/**
 * Tells whether a key press sends the text: Enter, but not Shift+Enter, and not Enter on a phone or on the screen of a
 * tablet. These start a new line. While an input method is composing, Enter only confirms the characters.
 */
export const isSendKey = (event: KeyboardEvent): boolean =>
  event.key === 'Enter' && !event.shiftKey && !isComposing(event) && !isMobileDevice();
