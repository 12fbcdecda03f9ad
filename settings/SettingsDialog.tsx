import { useLanguage } from '~/foundation/shell/language';
import { AppModal } from '~/foundation/ui/controls/AppModal';
import { SettingsSections } from './SettingsSections';

interface SettingsDialogProps {
  isOpen: boolean;
  onClose: () => void;
}

/** Shows the user's settings, except those for pictures and films. The profile shows all settings. */
export default function SettingsDialog({ isOpen, onClose }: SettingsDialogProps) {
  const { t } = useLanguage();
  return (
    <AppModal
      isOpen={isOpen}
      onClose={onClose}
      size="lg"
      isSheet
      title={t('common:settings')}
      body={<SettingsSections hasMedia={false} />}
    />
  );
}
