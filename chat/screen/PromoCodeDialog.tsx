import { useClipboard } from '@mantine/hooks';
import { useLanguage } from '~/foundation/shell/language';
import { AppModal } from '~/foundation/ui/controls/AppModal';
import { PrimaryButton } from '~/foundation/ui/controls/PrimaryButton';
import { Markup } from '~/foundation/ui/Markup';
import { toasts } from '~/foundation/ui/toasts';
import styles from './PromoCodeDialog.module.css';

export function PromoCodeDialog({ code, onClose }: { code: string; onClose: () => void }) {
  const { t } = useLanguage();
  const clipboard = useClipboard();

  function copy() {
    clipboard.copy(code);
    toasts.successToast(t('common:copy_success'));
  }

  return (
    <AppModal
      isOpen
      onClose={onClose}
      size="sm"
      title={t('common:your_promocode')}
      body={
        <div className={styles.content}>
          <p>
            <Markup of="chat:activated_promo_code" values={{ value: t('common:activate_promocode') }} />
          </p>
          <output>{code}</output>
          <PrimaryButton onClick={copy}>{t(clipboard.copied ? 'common:copy_success' : 'chat:copy')}</PrimaryButton>
        </div>
      }
    />
  );
}
