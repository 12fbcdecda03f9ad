import type { ReactNode } from 'react';
import { PageLayout } from '~/frame/layout/PageLayout';
import styles from './AuthPageLayout.module.css';

/** The layout of the sign-in and sign-up pages: a card below the site's header. The card fades in after a moment. */
export function AuthPageLayout({ page }: { page: ReactNode }) {
  return (
    <PageLayout>
      <main className={styles.area}>
        <div className={styles.card}>{page}</div>
      </main>
    </PageLayout>
  );
}
