// Adds the video tab to the chat page. At first the page loads only the tab's title and status, for the chat list. The
// rest of the code loads when the video tab opens, or when a film is ordered outside of it.
import type { ChatTab } from '~/chat/chatTab';
import { storeDraftForLater } from '~/chat/drafts/keepDrafts';
import { VIDEO_CHAT_ID } from '~/foundation/config/appConstants';
import { lazyPart } from '~/foundation/ui/lateParts/lazyPart';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { FILM_DRAFT_KEY, filmOrders, filmStore, isInProgress } from '../video/filmStore';

/**
 * Orders a film while the video tab may be closed. If the code fails to load, the request waits in the composer of the
 * video tab.
 */
export async function orderFilmOutsideVideoTab(prompt: string, photos: readonly string[]): Promise<void> {
  const request = { prompt, photos, chosenModel: filmStore.getState().model };
  try {
    const { orderFilm } = await import('../video/orderFilm');
    void orderFilm(request);
  } catch (failure) {
    storeDraftForLater(FILM_DRAFT_KEY, { text: prompt, attached: { pictures: photos, document: null } });
    toastFailure(failure, 'common:error');
  }
}

/** The chat page's tab for making films. It also takes over chat messages that ask for films. */
export const videoTab: ChatTab = {
  id: VIDEO_CHAT_ID,
  titleIn: (t) => t('chat:create_video'),
  testId: 'create_video',
  Screen: lazyPart(() => import('../video/VideoScreen')),
  useStatus: () => {
    const isBusy = filmOrders.store(({ orders }) => orders.some(isInProgress));
    const hasUnread = filmStore((state) => state.hasUnread);
    return { isBusy, hasUnread };
  },
  requestType: 'VideoIntentError',
  kind: 'video',
  takeRequest: orderFilmOutsideVideoTab,
};
