import type { ComponentProps } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { ConfirmModal } from '~/foundation/ui/controls/ConfirmModal';

/** Asks for a confirmation before a link, for example from another site, spends the user's requests on a picture. */
export default function ConfirmSpendingModal(props: ComponentProps<typeof ConfirmModal>) {
  const { t } = useLanguage();
  return <ConfirmModal {...props} title={t('common:image_generation')} message={t('common:welcome_question')} />;
}
