import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';

interface StepBackButtonProps {
  onSubmit: () => void;
  isDisabled?: boolean;
}

/** For the footer of a dialog: it stands at its beginning, across from what closes the dialog. */
export function StepBackButton({ onSubmit, isDisabled }: StepBackButtonProps) {
  const { t } = useLanguage();
  return (
    <AppButton
      variant="outline"
      isDisabled={isDisabled}
      data-switch
      style={{ order: -1, marginInlineEnd: 'auto' }}
      onClick={onSubmit}
    >
      {t('common:back')}
    </AppButton>
  );
}
