import { Button, Loader } from '@mantine/core';
import { useLanguage } from '~/foundation/shell/language';
import styles from './AppHeader.module.css';

/** The header's button that offers a better plan. */
export function BumpSubscriptionButton({ isLoadingPrice, onClick }: { isLoadingPrice: boolean; onClick: () => void }) {
  const { t } = useLanguage();
  return (
    <Button
      className={`${styles.bump} pulse`}
      size="sm"
      data-test-id="bump_subscription"
      disabled={isLoadingPrice}
      leftSection={isLoadingPrice && <Loader size={16} color="currentColor" />}
      onClick={onClick}
    >
      {t(isLoadingPrice ? 'common:loading' : 'common:bump_subscription')}
    </Button>
  );
}
