// Does what a link has asked the chat page to do with a picture.
import { openChat } from '~/chat/chatAddress';
import { IMAGE_CHAT_ID, VIDEO_CHAT_ID } from '~/foundation/config/appConstants';
import { translate } from '~/foundation/shell/language';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { findEntry } from './galleryApi';
import { mediaAddressOf } from './mediaActions';
import { ANIMATE_PHOTO_BUTTON, EDIT_PHOTO_BUTTON } from './mediaButtons';
import type { GalleryItem } from './types';
import { handOverToVideo } from './videoHandOver';

export interface LinkTask {
  /** Asked for by the user, on a page of ours. */
  isTrusted: boolean;
  chatId: number;
  /** A picture to work on, or to look at. */
  url?: string;
  imageUrl?: string;
  buttonType?: string;
  buttonId?: string;
  prompt?: string;
}

export interface LinkTaskHandlers {
  /** Shows a picture over whatever chat is open. */
  onShow: (url: string, chatId: number) => void;
  /** Has the user decide on what costs requests. */
  onAsk: (spend: () => void) => void;
}

/** A link to a button names its picture at least by that button. */
async function findPictureAddress({ url, imageUrl, buttonId }: LinkTask): Promise<string | undefined> {
  if (url ?? imageUrl) return url ?? imageUrl;
  const isNamed = (item: GalleryItem) => String(item.buttonId) === buttonId;
  const picture = await findEntry({ takeCount: 25, isImage: true }, isNamed, MAX_SEARCHED_PICTURES);
  const address = picture && mediaAddressOf(picture);
  return address && new URL(address, window.location.href).href;
}

const MAX_SEARCHED_PICTURES = 100;

/** These two buttons ask the service for nothing: they bring the picture where the user says what is to happen to it. */
async function openPictureInComposer(task: LinkTask): Promise<boolean> {
  const { buttonType } = task;
  if (buttonType !== ANIMATE_PHOTO_BUTTON && buttonType !== EDIT_PHOTO_BUTTON) return false;
  const address = await findPictureAddress(task);
  if (!address) toasts.errorToast(translate('common:error_upload_files'));
  else if (buttonType === ANIMATE_PHOTO_BUTTON) {
    await handOverToVideo({ address });
    openChat({ chatId: VIDEO_CHAT_ID }, { inPlace: true });
  } else {
    const { openInPhotoEditor } = await import('./studio/galleryPhotos');
    openChat({ chatId: IMAGE_CHAT_ID }, { inPlace: true });
    await openInPhotoEditor(address);
  }
  return true;
}

async function importPicturesOfTask(task: LinkTask): Promise<LinkTask> {
  if (task.isTrusted || !(task.url ?? task.imageUrl)) return task;
  const { importForeignPicture } = await import('./importForeignPicture');
  const [url, imageUrl] = await Promise.all([task.url, task.imageUrl].map(importForeignPicture));
  return { ...task, url, imageUrl };
}

/**
 * Whatever needs code of its own fetches that before it does anything: a second try does nothing twice. `start` begins what
 * the user has agreed to.
 */
export async function carryOutLinkTask(
  given: LinkTask,
  host: LinkTaskHandlers,
  start: (task: LinkTask) => void,
): Promise<void> {
  const task = await importPicturesOfTask(given);
  const { isTrusted, chatId, url, imageUrl, buttonType, buttonId, prompt } = task;
  if (await openPictureInComposer(task)) return;
  if (chatId === VIDEO_CHAT_ID && (imageUrl || prompt)) await handOverToVideo({ address: imageUrl, prompt });
  if (url && chatId !== IMAGE_CHAT_ID) host.onShow(url, chatId);
  const isForStudio = url && chatId === IMAGE_CHAT_ID;
  if (!isForStudio && !(buttonType && buttonId)) return;
  const [{ replacePhotosFromAddress }, { pressButtonOnce }] = await Promise.all([
    import('./studio/galleryPhotos'),
    import('./studio/pressButton'),
  ]);
  if (isForStudio) await replacePhotosFromAddress(url);
  if (!buttonType || !buttonId) return;
  if (isTrusted) {
    // What is being made is seen there. Whoever was led there from the gallery may have gone on to another chat meanwhile.
    if (chatId !== IMAGE_CHAT_ID) openChat({ chatId: IMAGE_CHAT_ID }, { inPlace: true });
    await pressButtonOnce(buttonType, buttonId);
  } else if (window === window.top) {
    // In a frame the question itself could lie under another page's button.
    host.onAsk(() => start({ isTrusted: true, chatId, buttonType, buttonId }));
  }
}
