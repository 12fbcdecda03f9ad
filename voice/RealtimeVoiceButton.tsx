import { useLanguage } from '~/foundation/shell/language';
import { SoundWaveIcon } from '~/foundation/ui/icons/SoundWaveIcon';
import styles from './voiceButtons.module.css';

/** The button in the composer that opens the dialog for a spoken conversation with a model. */
export function RealtimeVoiceButton({ onOpen }: { onOpen: () => void }) {
  const { t } = useLanguage();
  return (
    <button
      type="button"
      className={styles.talk}
      aria-label={t('chat:voice')}
      title={t('chat:voice')}
      aria-haspopup="dialog"
      data-test-id="chat_realtime_button"
      onClick={onOpen}
    >
      <SoundWaveIcon size={18} color="currentColor" />
      <span>{t('chat:voice')}</span>
    </button>
  );
}
