import type { KeyboardEvent } from 'react';
import { isMobileDevice } from '~/foundation/config/platformInfo';

/** Safari ends a composition before it reports the Enter that ended it, but still gives it this code. */
const COMPOSING_KEY_CODE = 229;

/** Shift+Enter makes a line, as does Enter on a phone; during a composition it only confirms the characters. */
export function isSendKey({ key, shiftKey, keyCode, nativeEvent }: KeyboardEvent): boolean {
  const isComposing = nativeEvent.isComposing || keyCode === COMPOSING_KEY_CODE;
  return key === 'Enter' && !shiftKey && !isComposing && !isMobileDevice();
}
