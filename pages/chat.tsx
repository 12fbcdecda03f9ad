import { useEffect } from 'react';
import { useLocation } from 'react-router';
import { ROOT_FOLDER_ID } from '~/chat/chatIds';
import { newChatOf } from '~/chat/openedChat';
import { ChatScreen } from '~/chat/screen/ChatScreen';
import { atRest, fetchWhenIdle } from '~/foundation/shell/idleCode';
import { useLanguage } from '~/foundation/shell/language';
import { fetchPage } from '~/foundation/shell/pageCode';
import { UserProvider } from '~/foundation/shell/UserProvider';
import { lazyOverlay } from '~/foundation/ui/lateParts/lazyPart';
import { PageHead } from '~/foundation/ui/PageHead';
import { PageLayout } from '~/frame/layout/PageLayout';
import { hasAddressTask } from '~/media/addressTask';
import { imagesTab } from '~/media/imagesTab';
import { OrdersUnderWay } from '~/media/OrdersUnderWay';
import { STUDIO_DRAFT_KEY, studioStore } from '~/media/studio/studioStore';
import { FILM_DRAFT_KEY, filmStore } from '~/media/video/filmStore';
import { videoTab } from '~/media/videoTab';
import { fillComposer } from '~/messages/composer/composerDraft';
import { FREE_CHAT_DRAFT, FREE_IMAGES_DRAFT, FREE_VIDEO_DRAFT, takeVisitorWords } from '~/visitors/visitorWords';

/** Where people go from here. */
const NEXT_PARTS = [
  () => import('~/settings/SettingsDialog'),
  () => fetchPage('/profile'),
  () => fetchPage('/images'),
  () => import('~/media/studio/ImageStudio'),
  () => import('~/media/video/VideoScreen'),
];

const AddressTasks = lazyOverlay(() => import('~/media/AddressTasks'));
// A gift's code is among them, which is paid for.
const Greetings = lazyOverlay(() => atRest(() => import('./Greetings')));

const TABS = [videoTab, imagesTab];

/** What a visitor typed before he signed up is there when the same tab is opened: in this window, and in no other. */
function useVisitorWords(freeKey: string, draftKey: string, isOpen: boolean): void {
  useEffect(() => {
    if (isOpen) fillComposer(takeVisitorWords(freeKey), draftKey);
  }, [freeKey, draftKey, isOpen]);
}

const isOpen = (tab: { isOpen: boolean }) => tab.isOpen;

export default function ChatPage() {
  const { t } = useLanguage();
  useEffect(() => fetchWhenIdle(NEXT_PARTS), []);
  useEffect(() => fillComposer(takeVisitorWords(FREE_CHAT_DRAFT), newChatOf(ROOT_FOLDER_ID).key), []);
  useVisitorWords(FREE_IMAGES_DRAFT, STUDIO_DRAFT_KEY, studioStore(isOpen));
  useVisitorWords(FREE_VIDEO_DRAFT, FILM_DRAFT_KEY, filmStore(isOpen));
  return (
    <UserProvider>
      <PageHead title={t('head:chat_title')} description={t('head:chat_description')} />
      <PageLayout isVisibleNewsSidebar>
        <ChatScreen tabs={TABS} />
        <AddressTasks isOpen={hasAddressTask(useLocation().search)} />
        <OrdersUnderWay />
      </PageLayout>
      <Greetings />
    </UserProvider>
  );
}
