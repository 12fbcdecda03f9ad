// The header while another site shows our page in a frame. Its links open the application outside that frame.
import { UnstyledButton } from '@mantine/core';
import type { CSSProperties } from 'react';
import { useUrlVariant } from '~/foundation/shell/address/urlVariant';
import { trackGtagEvent } from '~/foundation/shell/analytics/analytics';
import { useUtmParams } from '~/foundation/shell/analytics/utmParams';
import { useLanguage } from '~/foundation/shell/language';
import { ExpandIcon } from '~/foundation/ui/icons/ExpandIcon';
import { HeaderBrand } from './HeaderBrand';
import controlStyles from './headerControl.module.css';
import styles from './IframeHeader.module.css';
import { ThemeToggle } from './ThemeToggle';

interface IframeHeaderProps {
  /**
   * A CSS length as text, not a number, because `PageLayout` passes a `calc()` expression. Its
   * `Suspense` fallback has the same height, so the content below doesn't jump when this header's
   * code arrives.
   */
  height: string;
  /**
   * Limits the row inside the bar, not the bar itself. `PageLayout` passes `100%`, so the row
   * isn't tied to the width of the content column.
   */
  maxWidth: CSSProperties['maxWidth'];
}

/** Shows the logo, a link to the sign-up and a button that opens the page without the frame. */
export default function IframeHeader({ height, maxWidth }: IframeHeaderProps) {
  const { t } = useLanguage();
  const { isNewVariant } = useUrlVariant();
  // `utmQuery` is appended directly to both paths, so it has to bring its own question mark.
  const { utmQuery } = useUtmParams();
  // With `undefined`, the icons keep their usual colour. The theme button and the expand icon get
  // the same value, so that they match.
  const iconColor = isNewVariant ? 'var(--white01)' : undefined;

  // The sign-up opens in a new tab and leaves the surrounding site in place. The expand link has
  // the target `_top`, so it replaces that site in the same tab.
  return (
    <header className={styles.bar} data-variant={isNewVariant ? 'new' : undefined} style={{ height }}>
      <div className={styles.row} style={{ maxWidth }}>
        <HeaderBrand />
        <a
          className={`${styles.signUp} pulse`}
          href={`/auth/sign-up${utmQuery}`}
          target="_blank"
          rel="noopener"
          onClick={() => trackGtagEvent('click', 'free_chat', 'go_to_register', 1)}
        >
          {t('sign_up:submit')}
        </a>
        <div className={styles.controls}>
          <ThemeToggle color={iconColor} />
          <UnstyledButton
            component="a"
            className={controlStyles.control}
            href={`/free-chat${utmQuery}`}
            target="_top"
            aria-label={t('chat:expand')}
          >
            <ExpandIcon size="24px" color={iconColor} />
          </UnstyledButton>
        </div>
      </div>
    </header>
  );
}
