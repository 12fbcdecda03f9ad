import type { ComponentProps } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { ConfirmModal } from '~/foundation/ui/controls/ConfirmModal';

/** For a picture that somebody else's link would have made at the user's expense. */
export default function ConfirmSpendingModal(props: ComponentProps<typeof ConfirmModal>) {
  const { t } = useLanguage();
  return <ConfirmModal {...props} title={t('common:image_generation')} message={t('common:welcome_question')} />;
}
