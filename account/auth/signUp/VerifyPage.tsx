import { useEffect } from 'react';
import { useNavigate } from 'react-router';
import { useLanguage } from '~/foundation/shell/language';
import { AppLogo } from '~/foundation/ui/icons/AppLogo';
import { PageHead } from '~/foundation/ui/PageHead';
import { PageLayout } from '~/frame/layout/PageLayout';
import { RunningFigure } from './RunningFigure';
import styles from './VerifyPage.module.css';

const SPLASH_MS = 2000;

/** Tells the user for two seconds that the sign-up is complete, then opens the chat. */
export function VerifyPage() {
  const { t } = useLanguage();
  const navigate = useNavigate();

  // biome-ignore lint/correctness/useExhaustiveDependencies: starts the timer once, when the page opens.
  useEffect(() => {
    const timer = setTimeout(() => navigate('/chat', { replace: true }), SPLASH_MS);
    return () => clearTimeout(timer);
  }, []);

  return (
    <>
      <PageHead title={t('verify:verify_title')} description={t('verify:verify_description')} />
      <PageLayout>
        <div className={styles.splash}>
          <p className={styles.brand}>
            <AppLogo size="40px" />
            {t('header:title_site')}
          </p>
          <p className={styles.text}>{t('verify:verify_text')}</p>
          <RunningFigure />
        </div>
      </PageLayout>
    </>
  );
}
