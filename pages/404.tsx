/*
 * Shows a notice with a link to the home page inside the usual page layout. If the query reports a
 * failed account binding, an error toast appears as well.
 */
import { useEffect } from 'react';
import { Link, useSearchParams } from 'react-router';
import { SYNC_ACCOUNTS_PARAM } from '~/foundation/config/queryKeys';
import { useUtmParams } from '~/foundation/shell/analytics/utmParams';
import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { PageHead } from '~/foundation/ui/PageHead';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { PageLayout } from '~/frame/layout/PageLayout';
import styles from './statusPage.module.css';

/** The page for unknown addresses. */
export default function NotFoundPage() {
  const { t } = useLanguage();
  const [query] = useSearchParams();
  // The home link puts this text directly after its slash, so the query goes along to the home
  // page.
  const { utmQuery } = useUtmParams();
  // Only the exact text `false` counts. Without the parameter, `get` returns null and no toast
  // appears.
  const hasFailedBinding = query.get(SYNC_ACCOUNTS_PARAM) === 'false';

  // The service sends users here if it couldn't link their Telegram account.
  useEffect(() => {
    // Runs in an effect, so that rendering again with the same values doesn't repeat the toast.
    if (hasFailedBinding) toasts.errorToast(t('profile:account_binding_error'));
  }, [hasFailedBinding, t]);

  return (
    <PageLayout>
      <PageHead title={t('page_not_found:404_title')} description={t('page_not_found:404_description')} />
      <main className={styles.page}>
        <div className={styles.notice}>
          <h1>{t('page_not_found:error_page_not_found')}</h1>
          <AppButton component={Link} to={`/${utmQuery}`} size="lg">
            {t('translator:home')}
          </AppButton>
        </div>
      </main>
    </PageLayout>
  );
}
