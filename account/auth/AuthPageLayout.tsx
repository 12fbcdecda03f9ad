import type { ReactNode } from 'react';
import { PageLayout } from '~/frame/layout/PageLayout';
import styles from './AuthPageLayout.module.css';

/** The frame of sign-in and sign-up: the header at once, the card in the middle a moment later. */
export function AuthPageLayout({ page }: { page: ReactNode }) {
  return (
    <PageLayout>
      <main className={styles.area}>
        <div className={styles.card}>{page}</div>
      </main>
    </PageLayout>
  );
}
