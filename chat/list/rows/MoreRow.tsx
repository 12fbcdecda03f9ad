import { useEffect, useRef } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { ChevronDownIcon } from '~/foundation/ui/icons/ChevronDownIcon';
import { useBackOnline } from '~/foundation/ui/lateParts/missingParts';
import { Spinner } from '~/messages/Spinner';
import { loadMoreChats } from '../loadChats';
import styles from './MoreRow.module.css';

interface MoreRowProps {
  /** 0 for the chats outside of folders. More of them load automatically when the user scrolls to this row. */
  folderId: number;
  isLoading: boolean;
}

/** The row below the last loaded chat of a list or folder. It loads more chats. */
export function MoreRow({ folderId, isLoading }: MoreRowProps) {
  const { t } = useLanguage();
  const button = useRef<HTMLButtonElement>(null);
  const arrival = useRef<IntersectionObserver>(undefined);

  useEffect(() => {
    if (folderId || !button.current) return;
    const observer = new IntersectionObserver((entries) => {
      if (entries.some(({ isIntersecting }) => isIntersecting)) loadMoreChats();
    });
    observer.observe(button.current);
    arrival.current = observer;
    return () => observer.disconnect();
  }, [folderId]);

  // The observer reports nothing while the row stays in view. If the user reached the row while offline, the row is
  // observed again, so that more chats load now.
  useBackOnline(() => {
    if (!button.current) return;
    arrival.current?.unobserve(button.current);
    arrival.current?.observe(button.current);
  });

  return (
    <button
      ref={button}
      type="button"
      className={styles.more}
      aria-label={t('image:load_more')}
      disabled={isLoading}
      onClick={() => loadMoreChats(folderId || undefined)}
    >
      {isLoading ? (
        <Spinner />
      ) : (
        <>
          {t('image:load_more')}
          <ChevronDownIcon size="16px" color="currentColor" />
        </>
      )}
    </button>
  );
}
