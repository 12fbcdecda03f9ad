import { ChatScreen } from '~/chat/screen/ChatScreen';
import { useLanguage } from '~/foundation/shell/language';
import { UserProvider } from '~/foundation/shell/user';
import { PageHead } from '~/foundation/ui/PageHead';
import { PageLayout } from '~/frame/layout/PageLayout';
import { imagesTab } from '~/media/imagesTab';

const TABS = [imagesTab];

export default function ChatPage() {
  const { t } = useLanguage();
  return (
    <UserProvider>
      <PageHead title={t('head:chat_title')} description={t('head:chat_description')} />
      <PageLayout isVisibleNewsSidebar>
        <ChatScreen tabs={TABS} />
      </PageLayout>
    </UserProvider>
  );
}
