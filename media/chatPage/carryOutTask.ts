// Carries out what a link asks the chat page to do with a picture.
import { openChat } from '~/chat/chatAddress';
import { IMAGE_CHAT_ID, VIDEO_CHAT_ID } from '~/foundation/config/appConstants';
import { translate } from '~/foundation/shell/language';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { findEntry } from '../galleryApi';
import { mediaAddressOf } from '../mediaActions';
import { ANIMATE_PHOTO_BUTTON, EDIT_PHOTO_BUTTON } from '../mediaButtons';
import type { GalleryItem } from '../types';
import { handOverToVideo } from '../videoHandOver';

/** What a link asks the chat page to do. Most fields are parameters of the link. */
export interface LinkTask {
  /** True if one of our own pages has written the link, or if the user has confirmed the task. */
  isTrusted: boolean;
  chatId: number;
  /** The address of a picture to edit or to look at. */
  url?: string;
  imageUrl?: string;
  buttonType?: string;
  buttonId?: string;
  prompt?: string;
}

/** Functions of the chat page that open a dialog for a link's task. */
export interface LinkTaskHandlers {
  /** Shows a picture above the open chat. */
  onShow: (url: string, chatId: number) => void;
  /** Asks the user to confirm a task that costs requests. */
  onAsk: (spend: () => void) => void;
}

/**
 * Returns the URL of the picture that the task is about. If the link doesn't contain the URL, searches the newest
 * pictures for the one with this `buttonId`.
 */
async function findPictureAddress({ url, imageUrl, buttonId }: LinkTask): Promise<string | undefined> {
  if (url ?? imageUrl) return url ?? imageUrl;
  const isNamed = (item: GalleryItem) => String(item.buttonId) === buttonId;
  const picture = await findEntry({ takeCount: 25, isImage: true }, isNamed, MAX_SEARCHED_PICTURES);
  const address = picture && mediaAddressOf(picture);
  return address && new URL(address, window.location.href).href;
}

const MAX_SEARCHED_PICTURES = 100;

/**
 * Carries out the task if its button is "animate" or "edit". These buttons order nothing: they put the picture into a
 * composer, where the user says what to do with it. Returns false for all other tasks.
 */
async function openPictureInComposer(task: LinkTask): Promise<boolean> {
  const { buttonType } = task;
  if (buttonType !== ANIMATE_PHOTO_BUTTON && buttonType !== EDIT_PHOTO_BUTTON) return false;
  const address = await findPictureAddress(task);
  if (!address) toasts.errorToast(translate('common:error_upload_files'));
  else if (buttonType === ANIMATE_PHOTO_BUTTON) {
    await handOverToVideo({ address });
    openChat({ chatId: VIDEO_CHAT_ID }, { inPlace: true });
  } else {
    const { openInPhotoEditor } = await import('../studio/galleryPhotos');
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
 * Carries out the task of a link, for example shows a picture. If the user must confirm an order first, `start` is
 * called after the confirmation, and must carry out the task that it gets.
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
  // Loads all code before anything is ordered. If the code fails to load, a retry can't order the same picture twice.
  const [{ replacePhotosFromAddress }, { pressButtonOnce }] = await Promise.all([
    import('../studio/galleryPhotos'),
    import('../studio/pressButton'),
  ]);
  if (isForStudio) await replacePhotosFromAddress(url);
  if (!buttonType || !buttonId) return;
  if (isTrusted) {
    // Opens the studio, because it shows the picture's progress. If the link itself led to the studio, the studio isn't
    // opened a second time, because the user may have gone to another chat in the meantime.
    if (chatId !== IMAGE_CHAT_ID) openChat({ chatId: IMAGE_CHAT_ID }, { inPlace: true });
    await pressButtonOnce(buttonType, buttonId);
  } else if (window === window.top) {
    // Never asks in a frame, because the site around the frame could lay its own button over the dialog.
    host.onAsk(() => start({ isTrusted: true, chatId, buttonType, buttonId }));
  }
}
