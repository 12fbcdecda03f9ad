import { ChatScreen } from '~/chat/screen/ChatScreen';
import { useLanguage } from '~/foundation/shell/language';
import { UserProvider } from '~/foundation/shell/user';
import { PageLayout } from '~/foundation/ui/layout/PageLayout';
import { PageHead } from '~/foundation/ui/PageHead';

export default function ChatPage() {
  const { t } = useLanguage();
  return (
    <UserProvider>
      <PageHead title={t('head:chat_title')} description={t('head:chat_description')} />
      <PageLayout isVisibleNewsSidebar>
        <ChatScreen />
      </PageLayout>
    </UserProvider>
  );
}
