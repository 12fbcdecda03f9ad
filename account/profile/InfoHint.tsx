import { TouchTooltip } from '~/foundation/ui/controls/TouchTooltip';
import { InfoIcon } from '~/foundation/ui/icons/InfoIcon';
import styles from './InfoHint.module.css';

/** A small icon after a heading. Its tooltip explains the heading. */
export const InfoHint = ({ text }: { text: string }) => (
  <TouchTooltip label={text} position="bottom">
    <button type="button" className={styles.hint} aria-label={text}>
      <InfoIcon size="16px" color="currentColor" />
    </button>
  </TouchTooltip>
);
