import { TouchTooltip } from '~/foundation/ui/controls/TouchTooltip';
import styles from './InfoHint.module.css';
import { InfoIcon } from './profileIcons';

/** A small icon after a heading. Its tooltip explains the heading. */
export const InfoHint = ({ text }: { text: string }) => (
  <TouchTooltip label={text} position="bottom">
    <button type="button" className={styles.hint} aria-label={text}>
      <InfoIcon size="16px" color="currentColor" />
    </button>
  </TouchTooltip>
);
