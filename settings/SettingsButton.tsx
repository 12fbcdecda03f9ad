import { type ReactNode, useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { TouchTooltip } from '~/foundation/ui/controls/TouchTooltip';
import { SettingsGearIcon } from '~/foundation/ui/icons/SettingsGearIcon';
import { useIsMobile } from '~/foundation/ui/screen';
import { SettingsPanel } from './SettingsPanel';

interface SettingsButtonProps {
  label?: string;
  /** Renders the dialog that the button opens. */
  children?: (dialog: { isOpen: boolean; onClose: () => void }) => ReactNode;
}

/** The settings button above a chat. Without `children`, it opens the settings for chats. */
export function SettingsButton({ label, children }: SettingsButtonProps) {
  const { t } = useLanguage();
  const { isMobile } = useIsMobile();
  const [isOpen, setIsOpen] = useState(false);
  const dialog = { isOpen, onClose: () => setIsOpen(false) };
  const name = label ?? t('common:settings');
  return (
    <>
      <TouchTooltip label={name} disabled={isMobile}>
        <IconButton
          label={name}
          title={undefined}
          aria-haspopup="dialog"
          data-test-id="modal_settings_chat"
          onClick={() => setIsOpen(true)}
        >
          <SettingsGearIcon size={20} />
        </IconButton>
      </TouchTooltip>
      {children ? children(dialog) : <SettingsPanel {...dialog} />}
    </>
  );
}
