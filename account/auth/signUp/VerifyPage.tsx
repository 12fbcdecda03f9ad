import { useEffect } from 'react';
import { useNavigate } from 'react-router';
import { useLanguage } from '~/foundation/shell/language';
import { PageHead } from '~/foundation/ui/PageHead';
import { PageLayout } from '~/frame/layout/PageLayout';
import { AuthLogo } from '../AuthLogo';
import { RunningFigure } from './RunningFigure';
import styles from './VerifyPage.module.css';

const SPLASH_MS = 2000;

/** Says for a moment that the registration is complete, then opens the chat. */
export function VerifyPage() {
  const { t } = useLanguage();
  const navigate = useNavigate();

  // biome-ignore lint/correctness/useExhaustiveDependencies: the moment is counted from the page's opening.
  useEffect(() => {
    const timer = setTimeout(() => navigate('/chat', { replace: true }), SPLASH_MS);
    return () => clearTimeout(timer);
  }, []);

  return (
    <>
      <PageHead title={t('verify:verify_title')} description={t('verify:verify_description')} />
      <PageLayout>
        <div className={styles.splash}>
          <AuthLogo />
          <p className={styles.text}>{t('verify:verify_text')}</p>
          <RunningFigure />
        </div>
      </PageLayout>
    </>
  );
}
