import type { CSSProperties } from 'react';
import { TouchTooltip } from '~/foundation/ui/controls/TouchTooltip';
import styles from './IntelligenceStars.module.css';

interface IntelligenceStarsProps {
  model?: string;
  intelligence?: number;
  description?: string;
  tooltip?: string;
}

/** Shows a model's rating in the table of plans, with a star for each point. One element draws all stars. */
export function IntelligenceStars({ model, intelligence = 0, description, tooltip }: IntelligenceStarsProps) {
  if (!model || intelligence <= 0) return null;
  const stars = (
    <span
      className={styles.stars}
      role="img"
      aria-label={String(intelligence)}
      style={{ '--count': intelligence } as CSSProperties}
    />
  );
  return (
    <span className={styles.row}>
      {description && <span className={styles.description}>{description}</span>}
      {tooltip ? <TouchTooltip label={tooltip}>{stars}</TouchTooltip> : stars}
    </span>
  );
}
