import { OnboardingTrigger } from '~/account/onboarding/OnboardingTrigger';
import { MembersNotice } from '~/account/profile/MembersNotice';
import { TelegramOffer } from '~/account/telegram/TelegramOffer';
import { ChatScreen } from '~/chat/screen/ChatScreen';
import { useLanguage } from '~/foundation/shell/language';
import { UserProvider } from '~/foundation/shell/user';
import { PageHead } from '~/foundation/ui/PageHead';
import { PageLayout } from '~/frame/layout/PageLayout';
import { AddressTasks } from '~/media/AddressTasks';
import { imagesTab } from '~/media/imagesTab';
import { videoTab } from '~/media/videoTab';

const TABS = [videoTab, imagesTab];

export default function ChatPage() {
  const { t } = useLanguage();
  return (
    <UserProvider>
      <PageHead title={t('head:chat_title')} description={t('head:chat_description')} />
      <PageLayout isVisibleNewsSidebar>
        <ChatScreen tabs={TABS} />
        <AddressTasks />
      </PageLayout>
      <OnboardingTrigger />
      <MembersNotice />
      <TelegramOffer />
    </UserProvider>
  );
}
