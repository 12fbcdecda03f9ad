import { useCallback, useEffect } from 'react';
import { useNavigate } from 'react-router';
import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { RefreshIcon } from '~/foundation/ui/icons/RefreshIcon';
import { PageHead } from '~/foundation/ui/PageHead';
import { PageLayout } from '~/frame/layout/PageLayout';
import styles from './statusPage.module.css';

/** Tells whether the browser has loaded this page because the user has reloaded or restored the browser tab. */
function wasReloadedHere(): boolean {
  const [start] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  return start !== undefined && start.type !== 'navigate' && new URL(start.name).pathname.startsWith('/500');
}

/** False once the page has led on after a reload. If another fault opens the page again, it must stay. */
let canLeadOn = true;

/**
 * The page that opens after a crash, or when another page can't load its data. After a reload, it leads on by itself,
 * because the fault may be over.
 */
export default function ServerErrorPage() {
  const { t } = useLanguage();
  const navigate = useNavigate();
  const leadOn = useCallback(() => navigate('/auth/sign-in', { replace: true }), [navigate]);

  useEffect(() => {
    if (canLeadOn && wasReloadedHere()) leadOn();
    canLeadOn = false;
  }, [leadOn]);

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
            onClick={leadOn}
          >
            {t('common:reload')}
          </AppButton>
        </div>
      </main>
    </PageLayout>
  );
}
