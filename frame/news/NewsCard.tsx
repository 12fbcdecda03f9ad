/*
 * Turns one entry of the feed into a card that is a single link and opens the article in a new
 * tab. The addresses of the article and the picture pass through `safeHref` and `safeNewsPicture`
 * before they reach the HTML, and the texts pass through `limitRenderCost`. A click is also
 * reported to analytics with the title.
 */
import { formatDateDmy } from '~/foundation/format/dates';
import { limitRenderCost } from '~/foundation/format/limitRenderCost';
import { safeHref } from '~/foundation/format/safeHref';
import { trackGtagEvent } from '~/foundation/shell/analytics/analytics';
import { AppLogo } from '~/foundation/ui/icons/AppLogo';
import styles from './NewsCard.module.css';
import { safeNewsPicture } from './newsPicture';

interface NewsCardProps {
  title: string;
  link: string;
  /**
   * Missing if the feed's entry has no enclosure.
   */
  imageLink?: string;
  content: string;
  /** An invalid date isn't shown. */
  pubDate: Date;
}

/** Shows one piece of news, as a link to the article. */
export function NewsCard({ title, link, imageLink, content, pubDate }: NewsCardProps) {
  // If this is empty, the card leaves out the `time` element.
  const date = formatDateDmy(pubDate);
  // Without a picture, the logo takes its place in a box of the same class.
  const picture = safeNewsPicture(imageLink);
  return (
    <a
      className={styles.card}
      href={safeHref(link)}
      target="_blank"
      rel="noopener"
      onClick={() => trackGtagEvent('click', 'chat_blog', title, 1)}
    >
      {picture ? (
        <img className={styles.picture} src={picture} alt="" loading="lazy" decoding="async" />
      ) : (
        <div className={styles.picture}>
          <AppLogo size={40} />
        </div>
      )}
      <h1 className={styles.title}>{limitRenderCost(title)}</h1>
      <p className={styles.content}>{limitRenderCost(content)}</p>
      {date && <time className={styles.date}>{date}</time>}
    </a>
  );
}
