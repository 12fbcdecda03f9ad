// How the chat page hosts the studio. Only what the list of chats shows comes with the page, the rest when it is opened.
import type { ChatTab } from '~/chat/chatTab';
import { storeDraftForLater } from '~/chat/drafts/keepDrafts';
import { IMAGE_CHAT_ID } from '~/foundation/config/appConstants';
import { lazyPart } from '~/foundation/ui/lateParts/lazyPart';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { ordersInProgress, pictureRequests } from './studio/pictureRequests';
import { STUDIO_DRAFT_KEY, studioStore } from './studio/studioStore';

/**
 * Hands a message's request to the studio, whose code is fetched only now. If that fetch fails,
 * the prompt and photos become the studio's draft, so the user loses neither, and a toast reports
 * the failure.
 */
async function takeRequest(prompt: string, photos: readonly string[]): Promise<void> {
  try {
    const { makePicturesFromMessage } = await import('./studio/composer/makePictures');
    // Not awaited: the catch below covers the loading of the code, but not a rejection that comes
    // later from the request itself.
    void makePicturesFromMessage(prompt, photos);
  } catch (failure) {
    storeDraftForLater(STUDIO_DRAFT_KEY, { text: prompt, attached: { pictures: photos, document: null } });
    toastFailure(failure, 'common:error');
  }
}

export const imagesTab: ChatTab = {
  id: IMAGE_CHAT_ID,
  titleIn: (t) => `🖼️ ${t('common:create_a_images')}`,
  testId: 'create_images',
  Screen: lazyPart(() => import('./studio/ImageStudio')),
  useStatus: () => {
    // The selector yields a boolean, so changes to orders redraw the list of chats only when it
    // flips.
    const isBusy = pictureRequests.store(({ orders }) => ordersInProgress(orders).length > 0);
    const hasUnread = studioStore((state) => state.hasUnread);
    return { isBusy, hasUnread };
  },
  requestType: 'ImageIntentError',
  kind: 'image',
  takeRequest,
};
