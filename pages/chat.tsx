import { Suspense, useEffect } from 'react';
import { openChat } from '~/chat/chatAddress';
import { ROOT_FOLDER_ID } from '~/chat/chatIds';
import { newChatOf } from '~/chat/openedChat';
import { ChatScreen } from '~/chat/screen/ChatScreen';
import { CHAT_ID_PARAM } from '~/foundation/config/queryKeys';
import { currentSearch } from '~/foundation/shell/address/address';
import { loadWhenIdle, prefetchWhenIdle } from '~/foundation/shell/idleCode';
import { useLanguage } from '~/foundation/shell/language';
import { fetchPageCode } from '~/foundation/shell/pageCode';
import { UserProvider } from '~/foundation/shell/UserProvider';
import { lazyOptional } from '~/foundation/ui/lateParts/lazyPart';
import { PageHead } from '~/foundation/ui/PageHead';
import { PageLayout } from '~/frame/layout/PageLayout';
import { imagesTab } from '~/media/chatPage/imagesTab';
import { LinkTasks } from '~/media/chatPage/LinkTasks';
import { OrderResumer } from '~/media/chatPage/OrderResumer';
import { videoTab } from '~/media/chatPage/videoTab';
import { STUDIO_DRAFT_KEY, studioStore } from '~/media/studio/studioStore';
import { FILM_DRAFT_KEY, filmStore } from '~/media/video/filmStore';
import { prependToDraft } from '~/messages/composer/composerDraft';
import {
  FREE_CHAT_DRAFT,
  FREE_IMAGES_DRAFT,
  FREE_VIDEO_DRAFT,
  hasVisitorDraft,
  takeVisitorDraft,
} from '~/visitors/visitorDrafts';

/** The code of screens that users often open after the chat. It loads while the browser is idle. */
const NEXT_PARTS = [
  () => import('~/settings/SettingsDialog'),
  () => fetchPageCode('/profile'),
  () => fetchPageCode('/images'),
  () => import('~/media/studio/ImageStudio'),
  () => import('~/media/video/VideoScreen'),
];

const Greetings = lazyOptional(() => loadWhenIdle(() => import('./Greetings')));

const TABS = [videoTab, imagesTab];

/**
 * Restores a text for a picture or film that the user typed before they signed in. The text appears in the composer
 * when the tab for pictures or films opens.
 */
function useTakeVisitorDraft(freeKey: string, draftKey: string, isOpen: boolean): void {
  useEffect(() => {
    if (isOpen) prependToDraft(takeVisitorDraft(freeKey) ?? '', draftKey);
  }, [freeKey, draftKey, isOpen]);
}

/**
 * Restores a question that the user typed before they signed in. If they typed a text for a picture or film instead, the
 * tab for pictures or films opens, unless the address names a chat or tab. It doesn't open on later visits to this page.
 */
function restoreVisitorQuestion(): void {
  const question = takeVisitorDraft(FREE_CHAT_DRAFT);
  prependToDraft(question ?? '', newChatOf(ROOT_FOLDER_ID).key);
  if (question !== '' || new URLSearchParams(currentSearch()).has(CHAT_ID_PARAM)) return;
  if (hasVisitorDraft(FREE_IMAGES_DRAFT)) openChat({ chatId: imagesTab.id }, { inPlace: true });
  else if (hasVisitorDraft(FREE_VIDEO_DRAFT)) openChat({ chatId: videoTab.id }, { inPlace: true });
}

const isOpen = (tab: { isOpen: boolean }) => tab.isOpen;

/** The main page of signed-in users, with the tabs for chats, pictures and films. */
export default function ChatPage() {
  const { t } = useLanguage();
  useEffect(() => prefetchWhenIdle(NEXT_PARTS), []);
  useEffect(restoreVisitorQuestion, []);
  useTakeVisitorDraft(FREE_IMAGES_DRAFT, STUDIO_DRAFT_KEY, studioStore(isOpen));
  useTakeVisitorDraft(FREE_VIDEO_DRAFT, FILM_DRAFT_KEY, filmStore(isOpen));
  return (
    <UserProvider>
      <PageHead title={t('head:chat_title')} description={t('head:chat_description')} />
      <PageLayout isVisibleNewsSidebar>
        <ChatScreen tabs={TABS} />
        <LinkTasks />
        <OrderResumer />
      </PageLayout>
      <Suspense>
        <Greetings />
      </Suspense>
    </UserProvider>
  );
}
