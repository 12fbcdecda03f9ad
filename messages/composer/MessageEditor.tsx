// The small editor inside a message that the user changes. Its draft is separate from the composer's, and is also
// stored in the browser, so that a reload doesn't lose it.
import {
  type ClipboardEvent,
  type KeyboardEvent,
  type ReactNode,
  type SubmitEvent,
  useEffect,
  useLayoutEffect,
  useRef,
} from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { isComposing, isSendKey } from '~/foundation/ui/sendKey';
import { toasts } from '~/foundation/ui/toasts/toasts';
import styles from './Composer.module.css';
import { draftStore, focusComposer, hasDraftMoved, hasWords, readDraft, writeDraft } from './composerDraft';
import { fitFieldHeight, setFieldText } from './composerField';
import { SendButton } from './SendButton';
import { resetUndoHistory } from './undoHistory';

interface MessageEditorProps {
  draftKey: string;
  /** An answer is awaited, messages are being deleted, or a file is uploading. The editor asks the user to wait. */
  isBusy: boolean;
  hasAttachments?: boolean;
  /** The files that are added to the message, shown above the text. */
  attachments?: ReactNode;
  onPaste?: (event: ClipboardEvent) => void;
  /**
   * Deletes the message and all messages after it, and sends the edited text as a new question. If nothing was deleted,
   * nothing is sent, and this editor stays open. Resolves once the new question has been answered, or couldn't be sent.
   */
  onSubmit: (text: string) => Promise<void> | void;
  onCancel: () => void;
}

/** Shows the field in which the user edits a message that was already sent. */
export function MessageEditor(props: MessageEditorProps) {
  const { draftKey, isBusy, hasAttachments = false, attachments, onPaste, onSubmit, onCancel } = props;
  const { t } = useLanguage();
  const field = useRef<HTMLTextAreaElement>(null);
  const hasContent = draftStore(({ texts }) => hasWords(texts[draftKey] ?? '')) || hasAttachments;

  useLayoutEffect(() => {
    const show = () => field.current && !hasDraftMoved(draftKey) && setFieldText(field.current, readDraft(draftKey));
    show();
    return draftStore.subscribe(show);
  }, [draftKey]);
  useLayoutEffect(() => {
    if (field.current) resetUndoHistory(field.current);
  }, []);
  useEffect(() => field.current?.focus(), []);

  async function send() {
    const edited = field.current?.value ?? '';
    if (!(hasWords(edited) || hasAttachments)) return;
    if (isBusy) return void toasts.loadingToast(t('chat:wait_last_message'));
    const sending = onSubmit(edited);
    // What the user types from now on is the next question, so it belongs in the composer.
    focusComposer();
    const { activeElement } = document;
    const { texts } = draftStore.getState();
    await sending;
    // After a failure this editor is still open, and the next Enter should send its text again. So it gets the focus
    // back, unless the user has moved the focus or typed something meanwhile.
    if (document.activeElement === activeElement && draftStore.getState().texts === texts) field.current?.focus();
  }

  const onFormSubmit = (event: SubmitEvent) => {
    event.preventDefault();
    send();
  };

  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key === 'Escape' && !isComposing(event)) {
      event.stopPropagation();
      onCancel();
    }
    if (!isSendKey(event)) return;
    event.preventDefault();
    send();
  };

  return (
    <form className={`${styles.frame} ${styles.inPlace}`} onSubmit={onFormSubmit}>
      {hasAttachments && <div className={styles.attachments}>{attachments}</div>}
      <div className={styles.row}>
        <div className={styles.field}>
          <textarea
            ref={field}
            rows={1}
            placeholder={t('chat:message_placeholder')}
            aria-label={t('chat:message_placeholder')}
            onInput={({ currentTarget }) => {
              fitFieldHeight(currentTarget);
              writeDraft(draftKey, currentTarget.value);
            }}
            onKeyDown={onKeyDown}
            onPaste={onPaste}
          />
        </div>
        <SendButton isBusy={isBusy} hasContent={hasContent} />
      </div>
    </form>
  );
}
