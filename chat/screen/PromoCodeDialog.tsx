/*
 * Offers a gift's promo code for copying and gives the code up only after a successful copy. The
 * button starts the copy, and the effect waits for `isCopied` before it calls `deleteGiftCode` and
 * shows the toast. The cross has its own handler, which passes the whole gift to
 * `dismissGiftCode`.
 */
import { useEffect } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { AppModal, DialogMessage } from '~/foundation/ui/controls/AppModal';
import { PrimaryButton } from '~/foundation/ui/controls/PrimaryButton';
import { Markup } from '~/foundation/ui/Markup';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { useCopy } from '~/foundation/ui/useCopy';
import { deleteGiftCode, dismissGiftCode, type GiftCode } from '~/plans/giftCode';
import styles from './PromoCodeDialog.module.css';

/** Shows the promo code of a gift, so that the user can copy it. */
export default function PromoCodeDialog({ gift, onClose }: { gift: GiftCode; onClose: () => void }) {
  const { t } = useLanguage();
  const { code } = gift;
  const { isCopied, copy } = useCopy(() => code);

  // Runs after the copy has succeeded, not on the click, so a failed copy keeps the code. While
  // `isCopied` is false, it neither deletes nor reports anything.
  useEffect(() => {
    if (!isCopied) return;
    deleteGiftCode(code);
    toasts.successToast(t('common:copy_success'));
  }, [isCopied, code, t]);

  return (
    <AppModal
      isOpen
      onClose={onClose}
      onCloseButton={() => dismissGiftCode(gift)}
      size="sm"
      title={t('common:your_promocode')}
      body={
        <DialogMessage className={styles.content}>
          <p>
            <Markup of="chat:activated_promo_code" values={{ value: t('common:activate_promocode') }} />
          </p>
          <output>{code}</output>
          <PrimaryButton onClick={copy}>{t(isCopied ? 'common:copy_success' : 'chat:copy')}</PrimaryButton>
        </DialogMessage>
      }
    />
  );
}
