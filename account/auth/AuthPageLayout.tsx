import type { ReactNode } from 'react';
import { PageLayout } from '~/frame/layout/PageLayout';
import styles from './AuthPageLayout.module.css';

/** The layout of the sign-in and sign-up pages: a header, and a card in the middle, which fades in a moment later. */
export function AuthPageLayout({ page }: { page: ReactNode }) {
  return (
    <PageLayout>
      <main className={styles.area}>
        <div className={styles.card}>{page}</div>
      </main>
    </PageLayout>
  );
}
