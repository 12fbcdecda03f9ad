/*
 * Draws a rating as a row of star icons, with an optional description before it and an optional
 * tooltip around it. Screen readers get the number as the label of one image.
 */
import { TouchTooltip } from '~/foundation/ui/controls/TouchTooltip';
import { LineIcon } from '~/foundation/ui/icons/LineIcon';
import styles from './IntelligenceStars.module.css';

interface IntelligenceStarsProps {
  model?: string;
  intelligence?: number;
  description?: string;
  tooltip?: string;
}

/** A model's rating in a table: as many stars as it has points. */
export function IntelligenceStars({ model, intelligence = 0, description, tooltip }: IntelligenceStarsProps) {
  // A missing `intelligence` counts as 0, and then the description isn't shown either. A rating of
  // 3 gives three icons with the keys 0, 1 and 2.
  if (!model || intelligence <= 0) return null;
  const stars = (
    <span className={styles.stars} role="img" aria-label={String(intelligence)}>
      {Array.from({ length: intelligence }, (_, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: stars are all alike.
        <LineIcon key={place} viewBox="0 0 24 24" size={12} color="currentColor">
          <path d="m12 2.5 2.9 6 6.6.9-4.8 4.6 1.2 6.5L12 17.3l-5.9 3.2 1.2-6.5L2.5 9.4l6.6-.9Z" />
        </LineIcon>
      ))}
    </span>
  );
  // The tooltip wraps only the stars, not the description.
  return (
    <span className={styles.row}>
      {description && <span className={styles.description}>{description}</span>}
      {tooltip ? <TouchTooltip label={tooltip}>{stars}</TouchTooltip> : stars}
    </span>
  );
}
