import { useCallbackRef } from '@mantine/hooks';
import { useEffect, useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { AppModal } from '~/foundation/ui/controls/AppModal';
import { ConfirmModal } from '~/foundation/ui/controls/ConfirmModal';
import { PrimaryButton } from '~/foundation/ui/controls/PrimaryButton';
import { MicrophoneIcon } from '~/foundation/ui/icons/MicrophoneIcon';
import { StopIcon } from '~/foundation/ui/icons/StopIcon';
import { useUnsavedWarning } from '~/foundation/ui/useUnsavedWarning';
import styles from './DictationDialog.module.css';
import { closeDictation, dictationStore, startRecording, stopRecording, transcribeRecording } from './dictation';

interface DictationDialogProps {
  isOpen: boolean;
  onClose: () => void;
  onText: (text: string) => void;
}

/** The dialog for dictating a message. Starts to record as soon as it opens. */
export default function DictationDialog({ isOpen, onClose, onText }: DictationDialogProps) {
  const { t } = useLanguage();
  const { isRecording, seconds, recording, isSending } = dictationStore();
  const hasRecordedAnything = seconds > 0 || recording !== null;
  useUnsavedWarning(isOpen && hasRecordedAnything);
  // The chats may finish loading while the service turns the speech into text, so this calls the latest `onText`.
  const handOver = useCallbackRef(onText);

  /** An action that would delete the recording. It waits until the user has confirmed it. */
  const [pendingAction, setPendingAction] = useState<() => void>();

  useEffect(() => {
    if (!isOpen) return;
    startRecording();
    return closeDictation;
  }, [isOpen]);

  async function send() {
    const text = await transcribeRecording();
    if (!text) return;
    setPendingAction(undefined);
    onClose();
    handOver(text);
  }

  /** Asks the user before `next` deletes the recording. Until the user answers, the recording goes on. */
  function confirmLossBefore(next: () => void) {
    if (!hasRecordedAnything) next();
    // Delayed, because the key press that opens the confirmation must not also press a button in it.
    else setTimeout(() => setPendingAction(() => next));
  }

  const state = isRecording
    ? `${Math.floor(seconds / 60)} ${t('common:min')} : ${seconds % 60} ${t('common:sec')}`
    : recording && t('common:recorded');
  const title = t('common:voice_record');
  const Icon = isRecording ? StopIcon : MicrophoneIcon;

  return (
    <AppModal
      isOpen={isOpen}
      onClose={() => confirmLossBefore(onClose)}
      size="sm"
      title={state ? `${title} - ${state}` : title}
      body={
        <div className={styles.dictation}>
          {/* biome-ignore lint/a11y/useMediaCaption: the recording is the user's own voice, and is about to become text. */}
          {recording && <audio controls src={recording.url} />}
          <button
            type="button"
            className={styles.record}
            data-recording={isRecording || undefined}
            aria-label={title}
            aria-pressed={isRecording}
            disabled={isSending}
            onClick={isRecording ? stopRecording : () => confirmLossBefore(startRecording)}
          >
            <Icon size={isRecording ? 35 : 45} color="currentColor" />
          </button>
          <PrimaryButton data-autofocus loading={isSending} onClick={send}>
            {t('common:send')}
          </PrimaryButton>
        </div>
      }
    >
      <ConfirmModal
        isOpen={pendingAction !== undefined}
        onClose={() => setPendingAction(undefined)}
        onConfirm={() => pendingAction?.()}
        title={t('chat:warningModalTitle')}
      />
    </AppModal>
  );
}
