// How the chat page hosts the tab that makes films. Only what the list of chats shows comes with the page, the rest when
// it is opened.
import { useEffect } from 'react';
import type { ChatTab } from '~/chat/chatTab';
import { VIDEO_CHAT_ID } from '~/foundation/config/appConstants';
import { lazyPart } from '~/foundation/ui/lateParts/lazyPart';
import { sayFailure } from '~/foundation/ui/lateParts/missingParts';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { fillComposer } from '~/messages/composer/composerDraft';
import { FILM_DRAFT_KEY, filmStore, isUnfinished, readUnfinishedOrders } from './video/filmStore';

async function orderFromMessage(prompt: string): Promise<void> {
  try {
    const { orderFilm } = await import('./video/orderFilm');
    if (await orderFilm(prompt)) return;
  } catch (failure) {
    toastFailure(failure, 'common:error');
  }
  fillComposer(prompt, FILM_DRAFT_KEY);
}

function resumeFilms(): void {
  import('./video/orderFilm').then(
    ({ resumeOrders }) => resumeOrders(),
    (failure) => sayFailure(failure, resumeFilms),
  );
}

/** Films that were ordered before a reload go on, whether or not the tab is opened. */
function useUnfinishedFilms(): void {
  useEffect(() => {
    if (readUnfinishedOrders().length === 0) return;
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
  takeRequest: (prompt) => void orderFromMessage(prompt),
};
