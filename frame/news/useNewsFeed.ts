// Loads the news about our service once the page is idle, and stores how many items the user has seen.
import { useDisclosure } from '@mantine/hooks';
import { useEffect, useMemo, useState } from 'react';
import { storageKeys } from '~/foundation/config/storageKeys';
import { useLocalStorageState } from '~/foundation/config/useLocalStorageState';
import { useLanguage } from '~/foundation/shell/language';
import { useBackOnline } from '~/foundation/ui/lateParts/missingParts';
import { loadNews, type NewsItem } from './newsFeed';

/** The news about our service, and whether the list of news is open. */
export interface NewsFeed {
  newsItem: NewsItem[];
  isLoadingNews: boolean;
  /** True if there are more items than the user has seen. */
  isNotificationNews: boolean;
  /** Stores how many items the user has seen. */
  setNewsQuantity: (quantity: number) => void;
  openNews: { isOpen: boolean; onOpen: () => void; onClose: () => void; onToggle: () => void };
}

const NOTHING: NewsItem[] = [];
const LONGEST_WAIT_MS = 2000;

export function useNewsFeed(): NewsFeed {
  const { currentLang } = useLanguage();
  const [newsItem, setNewsItem] = useState(NOTHING);
  const [isLoadingNews, setIsLoadingNews] = useState(true);
  const [seenCount = 0, setNewsQuantity] = useLocalStorageState<number>(storageKeys.SEEN_NEWS_COUNT, 0);
  const [isOpen, { open, close, toggle }] = useDisclosure();

  const [attempt, setAttempt] = useState(0);
  useBackOnline(() => setAttempt(attempt + 1), newsItem === NOTHING);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt loads the feed again.
  useEffect(() => {
    let isCurrent = true;
    const show = (items: NewsItem[]) => {
      if (!isCurrent) return;
      setNewsItem(items);
      setIsLoadingNews(false);
    };

    setIsLoadingNews(true);
    const cancelWait = whenIdle(() => {
      loadNews(currentLang).then(show, (error) => {
        console.error('Error fetching news:', error);
        show(NOTHING);
      });
    });
    return () => {
      isCurrent = false;
      cancelWait();
    };
  }, [currentLang, attempt]);

  const openNews = useMemo(
    () => ({ isOpen, onOpen: open, onClose: close, onToggle: toggle }),
    [isOpen, open, close, toggle],
  );
  const isNotificationNews = newsItem.length > seenCount;
  return useMemo(
    () => ({ newsItem, isLoadingNews, isNotificationNews, setNewsQuantity, openNews }),
    [newsItem, isLoadingNews, isNotificationNews, setNewsQuantity, openNews],
  );
}

/**
 * Runs the task when the page is idle, because the news must not compete with the page for network or processor time.
 * Returns a function that cancels the task.
 */
function whenIdle(task: () => void): () => void {
  // Safari has no `requestIdleCallback`.
  if (!('requestIdleCallback' in window)) {
    const timer = setTimeout(task, 500);
    return () => clearTimeout(timer);
  }
  const request = requestIdleCallback(task, { timeout: LONGEST_WAIT_MS });
  return () => cancelIdleCallback(request);
}
