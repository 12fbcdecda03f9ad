// Adds the studio to the chat page. At first, the page loads only what the chat list shows of the studio. The rest
// loads when the studio opens, or when a message in a chat asks for pictures.
import type { ChatTab } from '~/chat/chatTab';
import { storeDraftForLater } from '~/chat/drafts/keepDrafts';
import { IMAGE_CHAT_ID } from '~/foundation/config/appConstants';
import { lazyPart } from '~/foundation/ui/lateParts/lazyPart';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { ordersInProgress, pictureRequests } from '../studio/pictureRequests';
import { STUDIO_DRAFT_KEY, studioStore } from '../studio/studioStore';

async function takeRequest(prompt: string, photos: readonly string[]): Promise<void> {
  try {
    const { makePicturesFromMessage } = await import('../studio/composer/makePictures');
    void makePicturesFromMessage(prompt, photos);
  } catch (failure) {
    storeDraftForLater(STUDIO_DRAFT_KEY, { text: prompt, attached: { pictures: photos, document: null } });
    toastFailure(failure, 'common:error');
  }
}

/** The chat page's tab for making pictures. It also takes over chat messages that ask for pictures. */
export const imagesTab: ChatTab = {
  id: IMAGE_CHAT_ID,
  titleIn: (t) => `🖼️ ${t('common:create_a_images')}`,
  testId: 'create_images',
  Screen: lazyPart(() => import('../studio/ImageStudio')),
  useStatus: () => {
    const isBusy = pictureRequests.store(({ orders }) => ordersInProgress(orders).length > 0);
    const hasUnread = studioStore((state) => state.hasUnread);
    return { isBusy, hasUnread };
  },
  requestType: 'ImageIntentError',
  kind: 'image',
  takeRequest,
};
