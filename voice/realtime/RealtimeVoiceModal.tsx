/*
 * Wraps the call view in a full-size dialog and mounts it only while `isOpen` is true, so closing
 * the dialog removes the view and thereby ends the call.
 */
import { useLanguage } from '~/foundation/shell/language';
import { AppModal } from '~/foundation/ui/controls/AppModal';
import { RealtimeSessionView } from './RealtimeSessionView';

interface RealtimeVoiceModalProps {
  isOpen: boolean;
  onClose: () => void;
}

/** The dialog in which the user talks with a model. */
export default function RealtimeVoiceModal({ isOpen, onClose }: RealtimeVoiceModalProps) {
  const { t } = useLanguage();
  return (
    <AppModal
      isOpen={isOpen}
      onClose={onClose}
      size="full"
      title={t('chat:realtime_voice')}
      hideHeader
      body={isOpen && <RealtimeSessionView />}
    />
  );
}
