// The small buttons below a message.
import { type ComponentProps, use, useRef } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { CheckmarkIcon } from '~/foundation/ui/icons/CheckmarkIcon';
import { CloseIcon } from '~/foundation/ui/icons/CloseIcon';
import { CopyIcon } from '~/foundation/ui/icons/CopyIcon';
import { PencilIcon } from '~/foundation/ui/icons/PencilIcon';
import { SpeakerIcon } from '~/foundation/ui/icons/SpeakerIcon';
import { StopIcon } from '~/foundation/ui/icons/StopIcon';
import { TrashIcon } from '~/foundation/ui/icons/TrashIcon';
import { useCopy } from '~/foundation/ui/useCopy';
import { readAloudStore } from '~/voice/readAloud';
import { hasCode } from '../answer/code/codeBlocks';
import { clipboardMarkupOf, prepareCopying } from '../answer/copying/prepareCopying';
import type { MessageActions } from '../chatViewProps';
import { Spinner } from '../Spinner';
import type { ChatMessage } from '../types';
import { ChangesBlockedContext } from './changesBlocked';
import { clipboardTextOf } from './clipboardText';
import styles from './MessageActionBar.module.css';

/**
 * `currentColor` makes the icons follow the text colour of the button around them.
 */
const icon = { size: '18px', color: 'currentColor' };

interface MessageActionBarProps {
  message: ChatMessage;
  /**
   * The handlers are optional. In the normal bar a missing one hides its button, while in the bar
   * that confirms a deletion it disables the button, so the layout there stays the same.
   */
  actions: MessageActions;
  /**
   * `MessageChunk` sets this only for messages that are marked to delete. It turns the bin into a
   * spinner and blocks cancelling.
   */
  isDeleting: boolean;
  /** The user is editing this question or an earlier one. Sending the edited question will delete this message. */
  isEditRunning: boolean;
}

/** Shows the buttons below a message, for example to edit or delete it. */
export function MessageActionBar({ message, actions, isDeleting, isEditRunning }: MessageActionBarProps) {
  const { t } = useLanguage();
  const { onDelete, onCancelDelete, onEdit, onToggleSpeech } = actions;
  // A local message can't be edited, read aloud or deleted from the normal bar, which leaves only
  // the copy button.
  const canChange = !message.isLocal;

  // This check must come before the one for deletion. Messages affected by a running edit carry
  // the same `isMarkedToDelete` mark, so in the other order they would ask the user to confirm a
  // deletion instead of offering to cancel the edit.
  if (isEditRunning && message.isMarkedToDelete) {
    return (
      <div className={styles.bar} data-message-actions data-is-shown>
        <IconButton
          label={t('chat:cancel')}
          data-test-id="message_edit_cancel"
          onClick={() => actions.onCancelEdit?.()}
        >
          <CloseIcon {...icon} />
        </IconButton>
      </div>
    );
  }
  // Deleting takes two presses, and both call `onDelete` with the message. The first comes from
  // the normal bar while the message is unmarked; once it is marked, this bar replaces the normal
  // one and its button makes the second call.
  if (message.isMarkedToDelete) {
    return (
      <div className={styles.bar} data-message-actions data-is-shown>
        <ChangeButton
          label={`${t('common:delete')}: ${t('common:submit')}`}
          data-test-id="message_delete_confirm"
          disabled={!onDelete}
          // The key press that asks to delete the message moves the focus to this button. If the user holds the key,
          // its repeats must not confirm the deletion.
          onKeyDown={(event) => event.repeat && event.preventDefault()}
          onClick={() => onDelete?.(message)}
        >
          {isDeleting ? <Spinner /> : <TrashIcon {...icon} />}
        </ChangeButton>
        <IconButton
          label={t('chat:cancel')}
          data-test-id="message_delete_cancel"
          disabled={isDeleting || !onCancelDelete}
          onClick={() => onCancelDelete?.(message)}
        >
          <CloseIcon {...icon} />
        </IconButton>
      </div>
    );
  }

  // Only questions can be edited, and messages with code aren't offered for reading aloud. For
  // example, an answer with a code block shows copy and delete, provided it isn't local and
  // `onDelete` is given.
  return (
    <div className={styles.bar} data-message-actions>
      {canChange && onEdit && !message.isAssistant && (
        <ChangeButton label={t('image:edit')} data-test-id="message_edit" onClick={() => onEdit(message)}>
          <PencilIcon {...icon} />
        </ChangeButton>
      )}
      <CopyMessageButton message={message} />
      {canChange && onToggleSpeech && !hasCode(message.text) && (
        <SpeechButton messageId={message.id} onToggle={() => onToggleSpeech(message)} />
      )}
      {canChange && onDelete && (
        <ChangeButton label={t('common:delete')} data-test-id="message_delete" onClick={() => onDelete(message)}>
          <TrashIcon {...icon} />
        </ChangeButton>
      )}
    </div>
  );
}

/** A button that edits or deletes messages. Disabled while that isn't possible. */
const ChangeButton = ({ disabled, ...others }: ComponentProps<typeof IconButton>) => (
  <IconButton disabled={use(ChangesBlockedContext) || disabled} {...others} />
);

/** Reads the message aloud. While any message is being read, this button stops the reading. */
function SpeechButton({ messageId, onToggle }: { messageId: string; onToggle: () => void }) {
  const { t } = useLanguage();
  // Loading is tied to this message's id, so the spinner appears only on the button whose speech
  // is being fetched.
  const isLoading = readAloudStore(({ loadingMessageId }) => loadingMessageId === messageId);
  // This looks at whether there is a speaking message at all, not at which one. When one message
  // is read, the speech buttons of the others therefore turn into stop buttons too.
  const isSpeaking = readAloudStore(({ speakingMessageId }) => speakingMessageId !== undefined);
  // The name has a capital letter because JSX treats a lower-case name as an HTML tag, not as a
  // component held in a variable.
  const Icon = isSpeaking ? StopIcon : SpeakerIcon;

  return (
    <IconButton
      label={t('chat:voice')}
      data-test-id="message_speech"
      aria-pressed={isSpeaking}
      disabled={isLoading}
      onClick={onToggle}
    >
      {isLoading ? <Spinner /> : <Icon {...icon} />}
    </IconButton>
  );
}

/**
 * Copies a message in two forms: plain text made from the message's data, and markup taken from
 * the answer as drawn on the page. The markup is found through the nearest ancestor with
 * `data-message-id`, which `MessageItem` sets on its article, so this button must stay inside that
 * element.
 */
function CopyMessageButton({ message }: { message: ChatMessage }) {
  const { t } = useLanguage();
  const button = useRef<HTMLButtonElement>(null);
  // Both forms are passed as functions, because the ref is still null during the first render and
  // the article can be looked up only once it is on the page.
  const { isCopied, copy } = useCopy(
    () => clipboardTextOf(message),
    () => clipboardMarkupOf(button.current?.closest('[data-message-id]')),
  );

  // Preparation starts when the pointer arrives or the button gets the focus, so it begins before
  // the click for mouse and keyboard users alike. After copying, the title and the icon change but
  // the label stays the same.
  return (
    <IconButton
      ref={button}
      label={t('chat:copy')}
      title={t(isCopied ? 'common:copy_success' : 'chat:copy')}
      data-test-id="message_copy"
      onPointerEnter={prepareCopying}
      onFocus={prepareCopying}
      onClick={copy}
    >
      {isCopied ? <CheckmarkIcon {...icon} /> : <CopyIcon {...icon} />}
    </IconButton>
  );
}
