import { Loader } from '@mantine/core';
import { isNativePlatform } from '~/foundation/config/platformInfo';
import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import styles from './AppHeader.module.css';

/** The header's button that offers a better plan. */
export function BumpSubscriptionButton({ isLoadingPrice, onClick }: { isLoadingPrice: boolean; onClick: () => void }) {
  const { t } = useLanguage();
  return (
    <AppButton
      className={`${styles.bump} pulse`}
      size="sm"
      {...(isNativePlatform() && { miw: 0, maw: 160 })}
      data-test-id="bump_subscription"
      isDisabled={isLoadingPrice}
      leftSection={isLoadingPrice && <Loader size={16} color="currentColor" />}
      onClick={onClick}
    >
      {t(isLoadingPrice ? 'common:loading' : 'common:bump_subscription')}
    </AppButton>
  );
}
