import type { CSSProperties } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import type { ModelKind } from '../modelIds';
import styles from './RatingMarks.module.css';

interface RatingMarksProps {
  kind: ModelKind;
  intelligence?: number;
}

/** How capable a model is: brains for those that think, gems for those that draw. One element, however many marks. */
export function RatingMarks({ kind, intelligence = 0 }: RatingMarksProps) {
  const { t } = useLanguage();
  const isVisual = kind === 'image' || kind === 'video';
  const name = t(isVisual ? 'common:quality' : 'common:intelligence');
  const count = kind === 'image' ? 5 : 6;
  const filled = Math.max(0, Math.min(count, intelligence));
  return (
    <span
      role="img"
      aria-label={`${name}: ${filled}/${count}`}
      className={styles.marks}
      data-sign={isVisual ? 'gem' : 'brain'}
      title={name}
      style={{ '--count': count, '--filled': filled } as CSSProperties}
    />
  );
}
