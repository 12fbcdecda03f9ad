/*
 * Renders a microphone button that keeps no state of its own and leaves opening the dialog to the
 * parent's `onOpen`.
 */
import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { MicrophoneIcon } from '~/foundation/ui/icons/MicrophoneIcon';
import styles from './voiceButtons.module.css';

/** The button in the composer for dictating a message. */
export function DictationButton({ onOpen }: { onOpen: () => void }) {
  const { t } = useLanguage();
  // `aria-haspopup` promises screen readers a dialog, so it's right only while `onOpen` opens one.
  return (
    <IconButton
      className={styles.dictate}
      label={t('common:voice_record')}
      aria-haspopup="dialog"
      data-test-id="chat_audio_record_microphone"
      onClick={onOpen}
    >
      <MicrophoneIcon size={16} color="currentColor" />
    </IconButton>
  );
}
