import { useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import type { VideoModelId } from '~/models/modelIds';
import { videoExampleOf } from '../mediaExamples';
import styles from './VideoExample.module.css';

/** Shows an example for a video model: a prompt, and a film made from it. Some models share one example. */
export function VideoExample({ model }: { model: VideoModelId }) {
  const { t } = useLanguage();
  const { textKey, address, canAutoplay } = videoExampleOf(model);
  const [prefersStillness] = useState(() => window.matchMedia('(prefers-reduced-motion: reduce)').matches);
  return (
    <figure className={styles.example}>
      <video src={address} controls playsInline muted={canAutoplay} autoPlay={canAutoplay && !prefersStillness} />
      <figcaption>{t(textKey)}</figcaption>
    </figure>
  );
}
