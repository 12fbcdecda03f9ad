import { useLanguage } from '~/foundation/shell/language';
import { MicrophoneIcon } from '~/foundation/ui/icons/MicrophoneIcon';
import styles from './voiceButtons.module.css';

/** Stands in a composer, for a message that is spoken instead of written. */
export function DictationButton({ onOpen }: { onOpen: () => void }) {
  const { t } = useLanguage();
  return (
    <button
      type="button"
      className={styles.dictate}
      aria-label={t('common:voice_record')}
      title={t('common:voice_record')}
      aria-haspopup="dialog"
      data-test-id="chat_audio_record_microphone"
      onClick={onOpen}
    >
      <MicrophoneIcon size={20} color="currentColor" />
    </button>
  );
}
