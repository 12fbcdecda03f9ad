// Downloads and shares finished pictures and films.
import { appConfig } from '~/foundation/config/appConfig';
import { isNativePlatform } from '~/foundation/config/platformInfo';
import { safeHref } from '~/foundation/format/safeHref';
import { fetchBlob } from '~/foundation/http/fetchFile';
import { nativeBridge } from '~/foundation/native/nativeBridge';
import { reportException } from '~/foundation/shell/analytics/analytics';
import { currentAppType } from '~/foundation/shell/appType';
import { translate } from '~/foundation/shell/language';
import { userStore } from '~/foundation/shell/user';
import { copyText } from '~/foundation/ui/copyText';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { sendMediaToTelegram } from './galleryApi';
import { parseGalleryPrompt } from './galleryPrompt';
import { downloadToPhoneCache, saveToAlbum } from './phoneMedia';
import type { GalleryItem } from './types';

export const isVideoItem = ({ mediaType }: GalleryItem): boolean => mediaType === 'video';

/** Returns the URL of the film or picture. A picture's smaller copy is used only if the full size is missing. */
export const mediaAddressOf = (item: GalleryItem): string | undefined =>
  safeHref(isVideoItem(item) ? item.videoUrl : item.imageUrl || item.imageUrl500px);

/**
 * Saves the file on the device. Pages inside Telegram can't do this, so the service's bot sends the file. The bot knows
 * only the users' galleries, so examples and visitors' pictures are opened instead.
 */
export async function downloadMedia(item: GalleryItem): Promise<void> {
  const address = mediaAddressOf(item);
  if (!address) return;
  if (currentAppType() === 'webapp')
    return item.isSample || !userStore.getState().user ? openFile(address) : sendToBot(item);
  try {
    if (!isNativePlatform()) return await saveInBrowser(address, item);
    await saveToAlbum(address, item);
    toasts.successToast(translate('common:file_saved_gallery'));
  } catch (failure) {
    reportDownloadFailure(failure);
    toasts.errorToast(translate('common:error'));
    openFile(address);
  }
}

/**
 * Opens the file itself, so that the user can save it there. In the phone app, `assign` opens the file in the browser,
 * and the app stays on this page.
 */
function openFile(address: string): void {
  if (isNativePlatform()) window.location.assign(address);
  else window.open(address, '_blank', 'noopener');
}

function reportDownloadFailure(failure: unknown): void {
  console.error('Download failed', failure);
  // Doesn't report the failure itself, because Android's message contains the file's address with its signature.
  reportException(new Error('Download failed'), { type: 'unhandledRejection' });
}

async function sendToBot(item: GalleryItem): Promise<void> {
  try {
    await sendMediaToTelegram(item);
    toasts.successToast(translate('common:file_sent_to_bot'));
  } catch (failure) {
    reportDownloadFailure(failure);
    toasts.errorToast(translate('common:error_sending_to_bot'));
  }
}

async function saveInBrowser(address: string, item: GalleryItem): Promise<void> {
  const blob = await fetchBlob(address);
  const [kind, usualExtension] = isVideoItem(item) ? ['video', 'mp4'] : ['image', 'png'];
  const extension = /^\w+\/([\w-]+)/.exec(blob.type)?.[1] ?? usualExtension;
  const link = document.createElement('a');
  link.href = URL.createObjectURL(blob);
  link.download = `${kind}-${item.id}.${extension}`;
  document.body.append(link);
  link.click();
  link.remove();
  URL.revokeObjectURL(link.href);
}

/** Shares the file through the phone's share sheet. In a browser, copies the file's address instead. */
export async function shareMedia(item: GalleryItem): Promise<void> {
  const address = mediaAddressOf(item);
  if (!address) return;
  if (isNativePlatform()) return shareFromPhone(address, item);
  const { href } = new URL(address, window.location.href);
  if (await copyText(href)) toasts.successToast(translate('common:copy_success'));
}

async function shareFromPhone(address: string, item: GalleryItem): Promise<void> {
  try {
    await nativeBridge().share({
      title: translate('common:share'),
      // Without the addresses in the prompt, because they open the user's own photos.
      text: parseGalleryPrompt(item.prompt).description,
      url: await downloadToPhoneCache(address, item),
      dialogTitle: translate('chat:share_dialog_title', { appName: appConfig.APP_DISPLAY_NAME }),
    });
  } catch (failure) {
    // The call also fails when the user closes the share sheet.
    console.warn('Native Share Error:', failure);
  }
}
