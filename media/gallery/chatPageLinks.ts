// What is done with a picture of the gallery is done on the chat page. The address tells it what.
import { CHAT_ROUTE, IMAGE_CHAT_ID, VIDEO_CHAT_ID } from '~/foundation/config/appConstants';
import { CHAT_ID_PARAM } from '~/foundation/config/queryKeys';
import { changeSearch, type QueryChanges } from '~/foundation/shell/address/address';
import { mediaAddressOf } from '../mediaActions';
import { ANIMATE_PHOTO_BUTTON, EDIT_PHOTO_BUTTON } from '../mediaButtons';
import type { GalleryItem } from '../types';

const chatAddress = (tab: number, task: QueryChanges = {}) =>
  CHAT_ROUTE + changeSearch('', { [CHAT_ID_PARAM]: String(tab), ...task });

export const STUDIO_ADDRESS = chatAddress(IMAGE_CHAT_ID);

/** Where the press of a picture's button leads. */
export function addressOfButton(button: string, item: GalleryItem): string {
  const address = mediaAddressOf(item);
  const picture = address && new URL(address, window.location.href).href;
  const buttonId = item.buttonId === undefined ? undefined : String(item.buttonId);
  if (button === ANIMATE_PHOTO_BUTTON) return chatAddress(VIDEO_CHAT_ID, { image_url: picture, button_id: buttonId });
  if (button === EDIT_PHOTO_BUTTON) return chatAddress(IMAGE_CHAT_ID, { url: picture });
  return chatAddress(IMAGE_CHAT_ID, { button_type: button, button_id: buttonId });
}
