// Links from the gallery to the chat page. That page does the work on a picture, and the link tells it what to do.
import { CHAT_ROUTE, IMAGE_CHAT_ID, VIDEO_CHAT_ID } from '~/foundation/config/appConstants';
import { CHAT_ID_PARAM } from '~/foundation/config/queryKeys';
import { changeSearch, type QueryChanges } from '~/foundation/shell/address/address';
import { mediaAddressOf } from '../mediaActions';
import { ANIMATE_PHOTO_BUTTON, EDIT_PHOTO_BUTTON } from '../mediaButtons';
import type { GalleryItem } from '../types';

const chatAddress = (tab: number, task: QueryChanges = {}) =>
  CHAT_ROUTE + changeSearch('', { [CHAT_ID_PARAM]: String(tab), ...task });

/** The address of the studio for pictures, which is a tab of the chat page. */
export const STUDIO_ADDRESS = chatAddress(IMAGE_CHAT_ID);

/** Returns the link for a click on a picture's button. */
export function addressOfButton(button: string, item: GalleryItem): string {
  const address = mediaAddressOf(item);
  const picture = address && new URL(address, window.location.href).href;
  const buttonId = item.buttonId === undefined ? undefined : String(item.buttonId);
  if (button === ANIMATE_PHOTO_BUTTON) return chatAddress(VIDEO_CHAT_ID, { image_url: picture, button_id: buttonId });
  if (button === EDIT_PHOTO_BUTTON) return chatAddress(IMAGE_CHAT_ID, { url: picture });
  return chatAddress(IMAGE_CHAT_ID, { button_type: button, button_id: buttonId });
}
