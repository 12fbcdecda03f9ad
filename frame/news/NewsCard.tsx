import { useState } from 'react';
import { formatDateDmy } from '~/foundation/format/dates';
import { limitRenderCost } from '~/foundation/format/limitRenderCost';
import { isOwnSite, safeHref, safeImageSource } from '~/foundation/format/safeHref';
import { trackGtagEvent } from '~/foundation/shell/analytics/analytics';
import { AppLogo } from '~/foundation/ui/icons/AppLogo';
import styles from './NewsCard.module.css';

interface NewsCardProps {
  title: string;
  link: string;
  imageLink?: string;
  content: string;
  /** An invalid date isn't shown. */
  pubDate: Date;
}

/** Shows one piece of news, as a link to the article. */
export function NewsCard({ title, link, imageLink, content, pubDate }: NewsCardProps) {
  const date = formatDateDmy(pubDate);
  const picture = safeImageSource(imageLink);
  const [isPictureBroken, setIsPictureBroken] = useState(false);
  return (
    <a
      className={styles.card}
      href={safeHref(link)}
      target="_blank"
      rel="noopener"
      onClick={() => trackGtagEvent('click', 'chat_blog', title, 1)}
    >
      {picture && !isPictureBroken ? (
        <img
          className={styles.picture}
          src={picture}
          // Another site could redirect the request to the service. 'anonymous' keeps the session out of it.
          crossOrigin={isOwnSite(picture) ? undefined : 'anonymous'}
          alt=""
          loading="lazy"
          decoding="async"
          onError={() => setIsPictureBroken(true)}
        />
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
