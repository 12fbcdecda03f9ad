import { useLanguage } from '~/foundation/shell/language';
import { NewsCard } from './NewsCard';
import styles from './NewsList.module.css';
import type { NewsItem } from './newsFeed';

interface NewsListProps {
  items: NewsItem[];
  isLoading: boolean;
  hasMore: boolean;
  onShowMore: () => void;
}

const PLACEHOLDERS = ['1', '2', '3', '4', '5', '6'];

/** Shows the news as cards, with a button for more, or placeholders while the news is loading. */
export function NewsList({ items, isLoading, hasMore, onShowMore }: NewsListProps) {
  const { t } = useLanguage();

  if (isLoading) {
    return PLACEHOLDERS.map((placeholder) => (
      <div key={placeholder} className={styles.placeholder}>
        <span />
        <span />
        <span />
        <span />
      </div>
    ));
  }

  return (
    <>
      {items.map(({ title, link, enclosure, content, pubDate }, index) => (
        // The feed may contain a link twice, so the key needs the index.
        // biome-ignore lint/suspicious/noArrayIndexKey: the list only grows at its end
        <div key={`${link} ${index}`} className={styles.item}>
          <NewsCard
            title={title}
            link={link}
            imageLink={enclosure?.url}
            content={content}
            pubDate={pubDate ? new Date(pubDate) : new Date()}
          />
        </div>
      ))}
      {hasMore && (
        <button type="button" className={styles.more} onClick={onShowMore}>
          {t('common:show_more')}
        </button>
      )}
    </>
  );
}
