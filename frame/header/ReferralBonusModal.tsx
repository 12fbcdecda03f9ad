/*
 * Shows a dialog with a gift title, the number of extra requests and two buttons, one that closes
 * it and one that activates the bonus. The parent owns the open state and does the activation, so
 * this component just reports clicks through its two callbacks. Nothing here waits for the
 * activation or shows its result.
 */
import type { UserRecord } from '~/foundation/api/types';
import { useLanguage } from '~/foundation/shell/language';
import { AppModal, DialogMessage } from '~/foundation/ui/controls/AppModal';
import { PrimaryButton } from '~/foundation/ui/controls/PrimaryButton';
import { GiftIcon } from '~/foundation/ui/icons/GiftIcon';
import { Markup } from '~/foundation/ui/Markup';
import styles from './ReferralBonusModal.module.css';

interface ReferralBonusModalProps {
  isOpen: boolean;
  onClose: () => void;
  /**
   * The dialog reads `extraRequestsCount` from this record, and shows 0 if the count is null or
   * undefined.
   */
  user: UserRecord;
  onActivateBonus: () => void;
}

/** Greets a user who came through a friend's link, and tells how many extra requests to the AI models they get. */
export default function ReferralBonusModal({ isOpen, onClose, user, onActivateBonus }: ReferralBonusModalProps) {
  const { t } = useLanguage();

  // Closes the dialog before the activation starts, so whatever the parent shows next doesn't have
  // to compete with this dialog. `onClose` therefore runs for both buttons, and the parent can't
  // take it as a refusal of the bonus.
  const activate = () => {
    onClose();
    onActivateBonus();
  };

  return (
    <AppModal
      isOpen={isOpen}
      onClose={onClose}
      size="xl"
      maxWidth="min(527px, 100%)"
      isHideFooter
      titleAlign="center"
      headerPaddingBottom={12}
      title={
        <span className={styles.title}>
          <GiftIcon size="32px" color="var(--blue500)" />
          {t('common:referral_program_joined')}
        </span>
      }
      body={
        <>
          <DialogMessage className={styles.text}>
            <Markup of="common:referral_bonus_available" values={{ value: user.extraRequestsCount ?? 0 }} />
          </DialogMessage>
          <div className={styles.buttons}>
            <button type="button" className={styles.close} onClick={onClose}>
              {t('common:close')}
            </button>
            <PrimaryButton
              w={200}
              h={40}
              px={12}
              py={0}
              fz={14}
              bg="var(--brand-500)"
              color="var(--neutral-800)"
              onClick={activate}
            >
              {t('common:activate_bonus')}
            </PrimaryButton>
          </div>
        </>
      }
    />
  );
}
