/*
 * Draws a button whose label, icon and disabled state all follow `isLoadingPrice`, so it can't be
 * pressed until the prices are there. The click handler and the optional width limits go to
 * `AppButton` unchanged.
 */
import { Loader } from '@mantine/core';
import { useLanguage } from '~/foundation/shell/language';
import { AppButton, type AppButtonProps } from '~/foundation/ui/controls/AppButton';
import styles from './AppHeader.module.css';

interface BumpSubscriptionButtonProps extends Pick<AppButtonProps, 'miw' | 'maw'> {
  /**
   * Must become false after a failed load too, or the button stays disabled.
   */
  isLoadingPrice: boolean;
  onClick: () => void;
}

/** The button that offers a better plan. It stands in the header, and below some error messages. */
export function BumpSubscriptionButton({ isLoadingPrice, ...others }: BumpSubscriptionButtonProps) {
  const { t } = useLanguage();
  return (
    <AppButton
      className={`${styles.bump} pulse`}
      size="sm"
      data-test-id="bump_subscription"
      isDisabled={isLoadingPrice}
      leftSection={isLoadingPrice && <Loader size={16} color="currentColor" />}
      {...others}
    >
      {t(isLoadingPrice ? 'common:loading' : 'common:bump_subscription')}
    </AppButton>
  );
}
