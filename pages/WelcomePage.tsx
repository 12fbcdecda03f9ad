// The frame of a signed-in page with a greeting in it, for the pages whose screens are not built yet.

import { useLanguage } from '~/foundation/shell/language';
import { UserProvider, useUserContext } from '~/foundation/shell/user';
import { AppLogo } from '~/foundation/ui/icons/AppLogo';
import { PageHead } from '~/foundation/ui/PageHead';
import { PageLayout } from '~/frame/layout/PageLayout';
import styles from './WelcomePage.module.css';

function Welcome() {
  const { t } = useLanguage();
  const { displayedUsername = '' } = useUserContext();
  return (
    <main className={styles.welcome}>
      <AppLogo className={styles.logo} />
      <h1>{t('common:welcome_title')}</h1>
      <p>{t('chat:welcome_message', { name: displayedUsername })}</p>
    </main>
  );
}

export function WelcomePage({ page }: { page: 'images' | 'profile' }) {
  const { t } = useLanguage();
  return (
    <UserProvider>
      <PageHead title={t(`head:${page}_title`)} description={t(`head:${page}_description`)} />
      <PageLayout>
        <Welcome />
      </PageLayout>
    </UserProvider>
  );
}
