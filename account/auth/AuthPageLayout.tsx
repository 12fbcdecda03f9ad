import type { ReactNode } from 'react';
import { PageLayout } from '~/frame/layout/PageLayout';
import styles from './AuthPageLayout.module.css';

/** The layout of the sign-in and sign-up pages: first a header, and a moment later a card that fades in below it. */
export function AuthPageLayout({ page }: { page: ReactNode }) {
  return (
    <PageLayout>
      <main className={styles.area}>
        <div className={styles.card}>{page}</div>
      </main>
    </PageLayout>
  );
}
