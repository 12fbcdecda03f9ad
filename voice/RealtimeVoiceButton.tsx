import { useLanguage } from '~/foundation/shell/language';
import { SoundWaveIcon } from '~/foundation/ui/icons/SoundWaveIcon';
import styles from './voiceButtons.module.css';

/** How many letters this button and the placeholder of the composer can have together on a phone. */
const MAX_LETTERS_ON_PHONE = 20;

/** The button in the composer that opens the dialog for a spoken conversation with a model. */
export function RealtimeVoiceButton({ onOpen }: { onOpen: () => void }) {
  const { t } = useLanguage();
  const isLong = t('chat:voice').length + t('chat:message_placeholder').length > MAX_LETTERS_ON_PHONE;
  return (
    <button
      type="button"
      className={styles.talk}
      data-is-long={isLong || undefined}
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
