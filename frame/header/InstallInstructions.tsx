/*
 * Puts the installation steps and their checkbox into a dialog. It keeps no state of its own: its
 * props are the whole `InstallInstructionsState`, so opening, closing and the checkbox all work
 * through the functions that the caller passes in.
 */
import { useLanguage } from '~/foundation/shell/language';
import { AppModal } from '~/foundation/ui/controls/AppModal';
import { PwaInstallInstructions } from './PwaInstallInstructions';
import type { InstallInstructionsState } from './useInstallInstructions';

/** The dialog that explains how to add the application to a phone's home screen. */
export default function InstallInstructions(state: InstallInstructionsState) {
  const { t } = useLanguage();
  return (
    <AppModal
      isOpen={state.isOpen}
      onClose={state.close}
      size="xl"
      title={t('common:app_install_title')}
      titleSize={18}
      showCloseButton
      body={
        <PwaInstallInstructions
          isShownCheckbox={state.isCheckboxShown}
          isChecked={state.isSwitchedOff}
          onCheckboxChange={state.onToggleSwitchedOff}
        />
      }
    />
  );
}
