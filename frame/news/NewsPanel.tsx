// Shows the news beside the content column if there is room, otherwise in a drawer.
import { useEffect } from 'react';
import { storageKeys } from '~/foundation/config/storageKeys';
import { useLocalStorageState } from '~/foundation/config/useLocalStorageState';
import { useLanguage } from '~/foundation/shell/language';
import { lazyDialog, lazyOverlay } from '~/foundation/ui/lateParts/lazyPart';
import { useLoadMore } from '~/foundation/ui/screen';
import { useLayout } from '~/frame/layout/layoutContext';
import sidePanel from '~/frame/layout/sidePanel.module.css';
import { NewsList } from './NewsList';
import styles from './NewsPanel.module.css';
import type { NewsItem } from './newsFeed';

// The toggle and the drawer are loaded only when they are shown, because they need code of Mantine that the entry pages
// don't need.
const NewsToggle = lazyOverlay(() => import('./NewsToggle'));
const NewsDrawer = lazyDialog(() => import('./NewsDrawer'));

const PAGE_OF_NEWS = 6;

interface NewsPanelProps {
  isOpen: boolean;
  onClose: () => void;
  /** True if there is room for the news beside the page's content. The property's name is misleading. */
  isShowNewsForSmallScreen: boolean;
  possibilityOfHideNews: boolean;
  newsItem: NewsItem[];
  setNewsQuantity: (quantity: number) => void;
  isLoading: boolean;
  isSidebarVisible?: boolean;
  bgColor?: string;
}

export function NewsPanel({
  isOpen,
  onClose,
  isShowNewsForSmallScreen,
  possibilityOfHideNews,
  newsItem,
  setNewsQuantity,
  isLoading,
  isSidebarVisible = false,
  bgColor = 'var(--bgDefault)',
}: NewsPanelProps) {
  const { t } = useLanguage();
  const { sidebarRef } = useLayout();
  const [isWanted = true, setIsWanted] = useLocalStorageState<boolean>(storageKeys.IS_NEWS_SHOWN, true);
  const { visibleContentCount, handleLoadMore } = useLoadMore(PAGE_OF_NEWS, PAGE_OF_NEWS);
  const hasRoom = isSidebarVisible && isShowNewsForSmallScreen;
  const isInline = hasRoom && isWanted;
  const isDrawerOpen = isOpen && !isInline;
  const newsCount = newsItem.length;

  useEffect(() => {
    // Stores how many news items the user has seen, unless the feed is empty because it failed to load. If 0 was
    // stored, old news would later count as new.
    if ((isOpen || isInline) && newsCount > 0) setNewsQuantity(newsCount);
  }, [isOpen, isInline, newsCount, setNewsQuantity]);

  // Resets `isOpen` when the news is already visible beside the column. Otherwise the drawer would open when the
  // window gets narrower.
  useEffect(() => {
    if (isInline && isOpen) onClose();
  }, [isInline, isOpen, onClose]);

  const list = (
    <NewsList
      items={newsItem.slice(0, visibleContentCount)}
      isLoading={isLoading}
      hasMore={newsCount > visibleContentCount}
      onShowMore={handleLoadMore}
    />
  );

  return (
    <>
      {isSidebarVisible && (
        <aside ref={sidebarRef} className={sidePanel.right} aria-label={t('chat:news')}>
          {isInline && (
            <div className={styles.list} style={{ background: bgColor }}>
              {list}
            </div>
          )}
        </aside>
      )}
      {hasRoom && <NewsToggle isShown={isWanted} canHide={possibilityOfHideNews} onChange={setIsWanted} />}
      <NewsDrawer isOpen={isDrawerOpen} onClose={onClose} background={bgColor}>
        {list}
      </NewsDrawer>
    </>
  );
}
