// How the chat page hosts the studio. Only what the list of chats shows comes with the page, the rest when it is opened.
import { useEffect } from 'react';
import type { ChatTab } from '~/chat/chatTab';
import { leaveDraft } from '~/chat/drafts/keepDrafts';
import { IMAGE_CHAT_ID } from '~/foundation/config/appConstants';
import { lazyPart } from '~/foundation/ui/lateParts/lazyPart';
import { sayFailure } from '~/foundation/ui/lateParts/missingParts';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { readRequests } from './studio/pictureRequests';
import { STUDIO_DRAFT_KEY, studioStore } from './studio/studioStore';

function makeFromMessage(prompt: string, photos: readonly string[]): void {
  import('./studio/composer/makePictures').then(
    (module) => module.makeFromMessage(prompt, photos),
    (failure) => {
      leaveDraft(STUDIO_DRAFT_KEY, { text: prompt, attached: { pictures: photos, document: null } });
      toastFailure(failure, 'common:error');
    },
  );
}

function followRequests(): void {
  import('./studio/unfinishedRequests').then(
    (module) => module.followRequests(),
    (failure) => sayFailure(failure, followRequests),
  );
}

/** Pictures that were ordered before a reload go on, whether or not the studio is opened. */
function useUnfinishedRequests(): void {
  useEffect(() => {
    if (readRequests().length > 0) followRequests();
  }, []);
}

export const imagesTab: ChatTab = {
  id: IMAGE_CHAT_ID,
  titleIn: (t) => `🖼️ ${t('common:create_a_images')}`,
  testId: 'create_images',
  Screen: lazyPart(() => import('./studio/ImageStudio')),
  useStatus: () => {
    useUnfinishedRequests();
    const isBusy = studioStore(({ cards }) => cards.length > 0);
    const hasUnread = studioStore((state) => state.hasUnread);
    return { isBusy, hasUnread };
  },
  requestType: 'ImageIntentError',
  kind: 'image',
  takeRequest: makeFromMessage,
};
