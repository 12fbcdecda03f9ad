import { type ReactNode, useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { TooltipIconButton } from '~/foundation/ui/controls/TooltipIconButton';
import { SettingsGearIcon } from '~/foundation/ui/icons/SettingsGearIcon';
import { SettingsPanel } from './SettingsPanel';

interface SettingsButtonProps {
  label?: string;
  /** Renders the dialog that the button opens. */
  children?: (dialog: { isOpen: boolean; onClose: () => void }) => ReactNode;
}

/** The settings button above a chat. Without `children`, it opens the settings for chats. */
export function SettingsButton({ label, children }: SettingsButtonProps) {
  const { t } = useLanguage();
  const [isOpen, setIsOpen] = useState(false);
  const dialog = { isOpen, onClose: () => setIsOpen(false) };
  return (
    <>
      <TooltipIconButton
        label={label ?? t('common:settings')}
        aria-haspopup="dialog"
        data-test-id="modal_settings_chat"
        onClick={() => setIsOpen(true)}
      >
        <SettingsGearIcon size={20} />
      </TooltipIconButton>
      {children ? children(dialog) : <SettingsPanel {...dialog} />}
    </>
  );
}
