import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { useIsNarrow } from '~/foundation/ui/screen';

interface StepBackButtonProps {
  onSubmit: () => void;
  isDisabled?: boolean;
}

/** The "Back" button of a dialog's footer. It stands at the start of the footer, and the close button at the end. */
export function StepBackButton({ onSubmit, isDisabled }: StepBackButtonProps) {
  const { t } = useLanguage();
  const isNarrow = useIsNarrow();
  return (
    <AppButton
      variant="outline"
      size={isNarrow ? 'sm' : 'md'}
      isDisabled={isDisabled}
      data-switch
      style={{ order: -1, marginInlineEnd: 'auto' }}
      onClick={onSubmit}
    >
      {t('common:back')}
    </AppButton>
  );
}
