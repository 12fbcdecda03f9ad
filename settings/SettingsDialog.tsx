import { useLanguage } from '~/foundation/shell/language';
import { AppModal } from '~/foundation/ui/controls/AppModal';
import { SettingsSections } from './SettingsSections';

export interface SettingsDialogProps {
  isOpen: boolean;
  onClose: () => void;
  /** The chat page leaves out what concerns pictures and films. */
  hasMedia?: boolean;
}

export function SettingsDialog({ isOpen, onClose, hasMedia }: SettingsDialogProps) {
  const { t } = useLanguage();
  return (
    <AppModal
      isOpen={isOpen}
      onClose={onClose}
      size="2xl"
      isSheet
      title={t('common:settings')}
      body={<SettingsSections hasMedia={hasMedia} />}
    />
  );
}
