/*
 * Draws a chevron button that asks its owner to show or hide the news, and reports each click to
 * analytics. The button keeps no state: `isShown` comes in, and `onChange` hands the new value
 * back. The same two conditions, shown and allowed to hide, decide what a click does and which
 * label explains it.
 */
import { UnstyledButton } from '@mantine/core';
import { trackGtagEvent } from '~/foundation/shell/analytics/analytics';
import { useLanguage } from '~/foundation/shell/language';
import { TouchTooltip } from '~/foundation/ui/controls/TouchTooltip';
import { ChevronLeftIcon } from '~/foundation/ui/icons/ChevronLeftIcon';
import { ChevronRightLineIcon } from '~/foundation/ui/icons/ChevronRightLineIcon';
import styles from './NewsToggle.module.css';

interface NewsToggleProps {
  isShown: boolean;
  /** Only subscribers can hide the news. */
  canHide: boolean;
  onChange: (isShown: boolean) => void;
}

/** The button that shows or hides the news beside the page's content. */
export default function NewsToggle({ isShown, canHide, onChange }: NewsToggleProps) {
  const { t } = useLanguage();

  function toggle() {
    if (!isShown) {
      onChange(true);
      trackGtagEvent('click', 'chat_blog', 'show_news', 1);
    } else if (canHide) {
      onChange(false);
      trackGtagEvent('click', 'chat_blog', 'hide_news', 1);
    } else {
      // `onChange` isn't called, so the news stays. The event has its own name, which keeps these
      // attempts apart from real hiding.
      trackGtagEvent('click', 'chat_blog', 'hide_news_from_free_chat', 1);
    }
  }

  // Locked only while the news is shown. If `isShown` and `canHide` are both false, a click still
  // brings the news back. When locked, a tap opens the tooltip, because the click itself changes
  // nothing on the page.
  const isLocked = isShown && !canHide;
  const name = isShown ? 'chat:hide_latest_news' : 'chat:show_latest_news';
  const label = t(isLocked ? 'chat:hiding_news_is_available' : name);
  const Icon = isShown ? ChevronRightLineIcon : ChevronLeftIcon;

  return (
    <div className={styles.place}>
      <TouchTooltip label={label} position="left" opensByTap={isLocked}>
        <UnstyledButton className={styles.toggle} aria-label={label} onClick={toggle}>
          <Icon size="24px" />
        </UnstyledButton>
      </TouchTooltip>
    </div>
  );
}
