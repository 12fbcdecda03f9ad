// How the chat page hosts the tab that makes films. Only what the list of chats shows comes with the page, the rest when
// it is opened.
import { useEffect } from 'react';
import type { ChatTab } from '~/chat/chatTab';
import { leaveDraft } from '~/chat/drafts/keepDrafts';
import { VIDEO_CHAT_ID } from '~/foundation/config/appConstants';
import { fetchWhenIdle } from '~/foundation/shell/idleCode';
import { lazyPart } from '~/foundation/ui/lateParts/lazyPart';
import { sayFailure } from '~/foundation/ui/lateParts/missingParts';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { FILM_DRAFT_KEY, filmStore, isUnfinished, readUnfinishedOrders } from './video/filmStore';

/** For requests that begin outside of the tab. What can't be ordered now is there when the tab opens. */
export async function orderFromPage(prompt: string, photos: readonly string[]): Promise<void> {
  const request = { prompt, photos, chosenModel: filmStore.getState().model };
  try {
    const { orderFilm } = await import('./video/orderFilm');
    void orderFilm(request);
  } catch (failure) {
    leaveDraft(FILM_DRAFT_KEY, { text: prompt, attached: { pictures: photos, document: null } });
    toastFailure(failure, 'common:error');
  }
}

const takeUpFilms = async () => (await import('./video/orderFilm')).resumeOrders();

const resumeFilms = (): void => void takeUpFilms().catch((failure) => sayFailure(failure, resumeFilms));

/** Films that were ordered before a reload go on, whether or not the tab is opened. */
function useUnfinishedFilms(): void {
  useEffect(() => {
    // What is left without them, such as photos of somebody else, has time.
    if (readUnfinishedOrders().length === 0) return fetchWhenIdle([takeUpFilms]);
    resumeFilms();
  }, []);
}

export const videoTab: ChatTab = {
  id: VIDEO_CHAT_ID,
  titleIn: (t) => t('chat:create_video'),
  testId: 'create_video',
  Screen: lazyPart(() => import('./video/VideoScreen')),
  useStatus: () => {
    useUnfinishedFilms();
    const isBusy = filmStore(({ orders }) => orders.some(isUnfinished));
    const hasUnread = filmStore((state) => state.hasUnread);
    return { isBusy, hasUnread };
  },
  requestType: 'VideoIntentError',
  kind: 'video',
  takeRequest: orderFromPage,
};
