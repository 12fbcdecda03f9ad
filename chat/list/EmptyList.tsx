import { Suspense } from 'react';
import { appConfig } from '~/foundation/config/appConfig';
import { useLanguage } from '~/foundation/shell/language';
import { lazyPart } from '~/foundation/ui/lateParts/lazyPart';
import type { ChatFilter } from '../types';
import styles from './EmptyList.module.css';

const ExtensionPreview = lazyPart(() => import('./ExtensionPreview'));

const SKETCHED_WIDTHS = ['72%', '54%', '80%', '46%', '66%'];

/** Shows what replaces the rows of an empty chat list: a sketch while chats are loading, or a preview of the extension. */
export function EmptyList({ filter, isLoading }: { filter: ChatFilter; isLoading: boolean }) {
  const { t } = useLanguage();
  if (isLoading) {
    return (
      <div className={styles.sketch} role="status" aria-label={t('common:loading')}>
        {SKETCHED_WIDTHS.map((width) => (
          <span key={width} style={{ width }} />
        ))}
      </div>
    );
  }
  if (filter !== 'extension' || !appConfig.EXTENSION_STORE_URL) return null;
  return (
    <Suspense>
      <ExtensionPreview />
    </Suspense>
  );
}
