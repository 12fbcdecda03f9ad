import type { KeyboardEvent } from 'react';
import { isMobileDevice } from '~/foundation/config/platformInfo';

/** Safari ends a composition before it reports the key that ended it, but still gives it this code. */
const COMPOSING_KEY_CODE = 229;

/** Enter and Escape then belong to the choice of characters. */
export const isComposing = ({ keyCode, nativeEvent }: KeyboardEvent): boolean =>
  nativeEvent.isComposing || keyCode === COMPOSING_KEY_CODE;

/** Shift+Enter makes a line, as does Enter on a phone; during a composition it only confirms the characters. */
export const isSendKey = (event: KeyboardEvent): boolean =>
  event.key === 'Enter' && !event.shiftKey && !isComposing(event) && !isMobileDevice();
