import { useNavigate } from 'react-router';
import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { RefreshIcon } from '~/foundation/ui/icons/RefreshIcon';
import { PageHead } from '~/foundation/ui/PageHead';
import { PageLayout } from '~/frame/layout/PageLayout';
import styles from './statusPage.module.css';

/** The page that opens after a crash, or when another page can't load its data. */
export default function ServerErrorPage() {
  const { t } = useLanguage();
  const navigate = useNavigate();

  return (
    <PageLayout>
      <PageHead title={t('error_page:error')} description={t('error_page:error_description')} />
      <main className={styles.page}>
        <div className={styles.card}>
          <h1>{t('error_page:fixed_problem_waiting')}</h1>
          <AppButton
            size="lg"
            className="pulse"
            leftSection={<RefreshIcon size="20px" color="currentColor" />}
            onClick={() => navigate('/auth/sign-in')}
          >
            {t('common:reload')}
          </AppButton>
        </div>
      </main>
    </PageLayout>
  );
}
