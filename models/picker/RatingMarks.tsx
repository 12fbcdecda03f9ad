import type { CSSProperties } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { TouchTooltip } from '~/foundation/ui/controls/TouchTooltip';
import type { ModelKind } from '../modelIds';
import styles from './RatingMarks.module.css';

interface RatingMarksProps {
  kind: ModelKind;
  intelligence?: number;
}

/**
 * Shows how capable a model is: brains for text and voice models, gems for image and video models. One element draws
 * all marks.
 */
export function RatingMarks({ kind, intelligence = 0 }: RatingMarksProps) {
  const { t } = useLanguage();
  const isVisual = kind === 'image' || kind === 'video';
  const name = t(isVisual ? 'common:quality' : 'common:intelligence');
  const count = kind === 'image' ? 5 : 6;
  const filled = Math.max(0, Math.min(count, intelligence));
  return (
    <TouchTooltip label={name}>
      <span
        role="img"
        aria-label={`${name}: ${filled}/${count}`}
        className={styles.marks}
        data-sign={isVisual ? 'gem' : 'brain'}
        style={{ '--count': count, '--filled': filled } as CSSProperties}
      />
    </TouchTooltip>
  );
}
