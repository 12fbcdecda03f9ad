import type { ComponentProps } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { ConfirmModal } from '~/foundation/ui/controls/ConfirmModal';

/** Asks the user before a link from elsewhere has a picture made at their expense. */
export default function ConfirmSpendingModal(props: ComponentProps<typeof ConfirmModal>) {
  const { t } = useLanguage();
  return <ConfirmModal {...props} title={t('common:image_generation')} message={t('common:welcome_question')} />;
}
