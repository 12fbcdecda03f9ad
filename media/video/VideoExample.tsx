import { type CSSProperties, type ReactNode, useState } from 'react';
import { useUrlVariant } from '~/foundation/shell/address/urlVariant';
import { useLanguage } from '~/foundation/shell/language';
import { videoExampleOf } from '../mediaExamples';
import styles from './VideoExample.module.css';

/**
 * Shows an example for a video model: a prompt, and a film made from it. Some models share one example. `children` lie
 * on the film.
 */
export function VideoExample({ model, children }: { model: string; children?: ReactNode }) {
  const { t } = useLanguage();
  const { isIframe } = useUrlVariant();
  const { textKey, address, canAutoplay } = videoExampleOf(model);
  const [prefersStillness] = useState(() => window.matchMedia('(prefers-reduced-motion: reduce)').matches);
  // Most examples have this aspect ratio. So the text below rarely moves when the film loads.
  const [ratio, setRatio] = useState(16 / 9);
  return (
    <figure className={styles.example} data-in-frame={isIframe || undefined}>
      <div className={styles.film} style={{ '--ratio': ratio } as CSSProperties}>
        <video
          src={address}
          controls
          playsInline
          muted={canAutoplay}
          autoPlay={canAutoplay && !prefersStillness}
          onLoadedMetadata={({ currentTarget: { videoWidth, videoHeight } }) =>
            videoHeight > 0 && setRatio(videoWidth / videoHeight)
          }
        />
        {children}
      </div>
      <figcaption>{t(textKey)}</figcaption>
    </figure>
  );
}
