// The small icons under a message.
import type { ReactNode } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { CheckmarkIcon } from '~/foundation/ui/icons/CheckmarkIcon';
import { CloseIcon } from '~/foundation/ui/icons/CloseIcon';
import { CopyIcon } from '~/foundation/ui/icons/CopyIcon';
import { PencilIcon } from '~/foundation/ui/icons/PencilIcon';
import { SpeakerIcon } from '~/foundation/ui/icons/SpeakerIcon';
import { StopIcon } from '~/foundation/ui/icons/StopIcon';
import { TrashIcon } from '~/foundation/ui/icons/TrashIcon';
import { useCopy } from '~/foundation/ui/useCopy';
import { readAloudStore } from '~/voice/readAloud';
import type { MessageActions } from '../chatViewProps';
import { Spinner } from '../Spinner';
import type { ChatMessage } from '../types';
import { copyTextOf } from './copyText';
import styles from './MessageActionBar.module.css';

interface IconButtonProps {
  label: string;
  testId: string;
  onClick: () => void;
  isDisabled?: boolean;
  isPressed?: boolean;
  children: ReactNode;
}

const IconButton = ({ label, testId, onClick, isDisabled, isPressed, children }: IconButtonProps) => (
  <button
    type="button"
    className={styles.button}
    data-test-id={testId}
    title={label}
    aria-label={label}
    aria-pressed={isPressed}
    disabled={isDisabled}
    onClick={onClick}
  >
    {children}
  </button>
);

const icon = { size: '18px', color: 'currentColor' };

interface MessageActionBarProps {
  message: ChatMessage;
  actions: MessageActions;
  isDeleting: boolean;
  /** A question is being edited, and what follows it will go. */
  isEditRunning: boolean;
}

export function MessageActionBar({ message, actions, isDeleting, isEditRunning }: MessageActionBarProps) {
  const { t } = useLanguage();
  const { onDelete, onCancelDelete, onEdit, onToggleSpeech } = actions;
  const canChange = !message.isLocal;

  if (isEditRunning && message.isMarkedToDelete) {
    return (
      <div className={styles.bar} data-is-shown>
        <IconButton label={t('chat:cancel')} testId="message_edit_cancel" onClick={() => actions.onCancelEdit?.()}>
          <CloseIcon {...icon} />
        </IconButton>
      </div>
    );
  }
  if (message.isMarkedToDelete) {
    return (
      <div className={styles.bar} data-is-shown>
        <IconButton
          label={`${t('common:delete')}: ${t('common:submit')}`}
          testId="message_delete_confirm"
          isDisabled={isDeleting || !onDelete}
          onClick={() => onDelete?.(message)}
        >
          {isDeleting ? <Spinner /> : <TrashIcon {...icon} />}
        </IconButton>
        <IconButton
          label={t('chat:cancel')}
          testId="message_delete_cancel"
          isDisabled={isDeleting || !onCancelDelete}
          onClick={() => onCancelDelete?.(message)}
        >
          <CloseIcon {...icon} />
        </IconButton>
      </div>
    );
  }

  const hasCode = message.text.includes('```');
  return (
    <div className={styles.bar}>
      {canChange && onEdit && !message.isAssistant && (
        <IconButton label={t('image:edit')} testId="message_edit" onClick={() => onEdit(message)}>
          <PencilIcon {...icon} />
        </IconButton>
      )}
      <CopyMessageButton message={message} />
      {canChange && onToggleSpeech && !hasCode && (
        <SpeechButton messageId={message.id} onToggle={() => onToggleSpeech(message)} />
      )}
      {canChange && onDelete && (
        <IconButton label={t('common:delete')} testId="message_delete" onClick={() => onDelete(message)}>
          <TrashIcon {...icon} />
        </IconButton>
      )}
    </div>
  );
}

/** While one message is heard, the button of every other stops it too. */
function SpeechButton({ messageId, onToggle }: { messageId: string; onToggle: () => void }) {
  const { t } = useLanguage();
  const isLoading = readAloudStore(({ loadingMessageId }) => loadingMessageId === messageId);
  const isSpeaking = readAloudStore(({ speakingMessageId }) => speakingMessageId !== undefined);
  const Icon = isSpeaking ? StopIcon : SpeakerIcon;

  return (
    <IconButton
      label={t('chat:voice')}
      testId="message_speech"
      isPressed={isSpeaking}
      isDisabled={isLoading}
      onClick={onToggle}
    >
      {isLoading ? <Spinner /> : <Icon {...icon} />}
    </IconButton>
  );
}

function CopyMessageButton({ message }: { message: ChatMessage }) {
  const { t } = useLanguage();
  const { isCopied, copy } = useCopy(() => copyTextOf(message));

  return (
    <IconButton label={t(isCopied ? 'common:copy_success' : 'chat:copy')} testId="message_copy" onClick={copy}>
      {isCopied ? <CheckmarkIcon {...icon} /> : <CopyIcon {...icon} />}
    </IconButton>
  );
}
