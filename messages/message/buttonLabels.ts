// The texts on the buttons that the service offers for a picture.
import type { TextKey } from '~/foundation/format/translate';
import { translate } from '~/foundation/shell/language';

const KEYS = new Map<string, TextKey>([
  ['Vary (Strong)', 'chat:vary_strong'],
  ['Vary (Subtle)', 'chat:vary_subtle'],
  ['Zoom Out 2x', 'chat:zoom_out_2x'],
  ['Zoom Out 1.5x', 'chat:zoom_out_1_5x'],
  ['↕️ Make Square', 'chat:make_square_↕'],
  ['↔️ Make Square', 'chat:make_square_↔'],
  ['Make Square', 'chat:make_square'],
  ['animate_photo', 'image:animate'],
  ['edit_photo', 'image:edit'],
  ['repeat', 'common:repeat'],
]);

/** Returns the text on a button. Values such as "U1", and values that the client doesn't know, stay as they are. */
export function labelOfButton(value: string): string {
  const key = KEYS.get(value.replace(/^(?:🪄|🔍) /u, ''));
  return key ? translate(key) : value;
}
