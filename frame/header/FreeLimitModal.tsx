/*
 * Shows one translated message with a number in a dialog. It keeps no state, so the caller decides
 * when it opens and must react to `onClose`.
 */
import { useLanguage } from '~/foundation/shell/language';
import { AppModal, DialogMessage } from '~/foundation/ui/controls/AppModal';

interface FreeLimitModalProps {
  isOpen: boolean;
  onClose: () => void;
  /**
   * `HeaderNotices` passes 0 for a user without a limit, but then keeps the dialog closed.
   */
  freeRequestsLimit: number;
}

/** Tells a user without a plan how many requests to the AI models are free. */
export default function FreeLimitModal({ isOpen, onClose, freeRequestsLimit }: FreeLimitModalProps) {
  const { t } = useLanguage();
  return (
    <AppModal
      isOpen={isOpen}
      onClose={onClose}
      size="md"
      title={t('common:modal_user_limit_title_all')}
      titleSize={18}
      titleAlign="center"
      body={
        <DialogMessage style={{ textAlign: 'center' }}>
          {t('common:modal_user_limit_body_all', { limit: freeRequestsLimit })}
        </DialogMessage>
      }
    />
  );
}
