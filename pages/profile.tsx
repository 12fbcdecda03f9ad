/*
 * Renders the profile screen in the shared page layout, with `UserProvider` around both the head
 * and the layout.
 */
import { ProfileScreen } from '~/account/profile/ProfileScreen';
import { useLanguage } from '~/foundation/shell/language';
import { UserProvider } from '~/foundation/shell/UserProvider';
import { PageHead } from '~/foundation/ui/PageHead';
import { PageLayout } from '~/frame/layout/PageLayout';

export default function ProfilePage() {
  // This hook runs outside the `UserProvider` rendered below, so it can't read that provider's
  // context.
  const { t } = useLanguage();
  return (
    <UserProvider>
      <PageHead title={t('head:profile_title')} description={t('head:profile_description')} />
      <PageLayout>
        <ProfileScreen />
      </PageLayout>
    </UserProvider>
  );
}
