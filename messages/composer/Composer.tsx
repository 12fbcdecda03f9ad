// The field in which the user writes a message. The browser itself shows what the user types. React doesn't render the
// composer for each letter, but only when a button must appear or disappear.
import {
  type KeyboardEvent,
  memo,
  type SubmitEvent,
  type SyntheticEvent,
  useEffect,
  useId,
  useLayoutEffect,
  useRef,
} from 'react';
import { isMobileDevice, isNativePlatform } from '~/foundation/config/platformInfo';
import { useLanguage } from '~/foundation/shell/language';
import { useAutoFocus } from '~/foundation/ui/screen';
import { isSendKey } from '~/foundation/ui/sendKey';
import { toasts } from '~/foundation/ui/toasts/toasts';
import type { ComposerProps } from '../chatViewProps';
import styles from './Composer.module.css';
import { ComposerHints } from './ComposerHints';
import { ComposerResizeHandle } from './ComposerResizeHandle';
import {
  draftStore,
  hasDraftMoved,
  hasWords,
  prefillDraft,
  prependToDraft,
  readDraft,
  registerComposer,
  writeDraft,
} from './composerDraft';
import { fitFieldHeight, setFieldText } from './composerField';
import { InputOptionsMenu } from './InputOptionsMenu';
import { SendButton } from './SendButton';
import { resetUndoHistory } from './undoHistory';

/**
 * The number of characters from which phones show a handle that makes the field higher. A shorter text fits into it.
 */
const HANDLE_FROM_LENGTH = 31;

/** How often the phone app compares the field with its draft, because some keyboards send no event for a change. */
const FIELD_CHECK_MS = 100;

/**
 * Keeps the field and the draft equal, even when the composer gets another draft, or when a text that couldn't be sent
 * returns to the draft.
 */
function useDraftField(draftKey: string, focusKey: string | undefined, hasAttachments: boolean) {
  const field = useAutoFocus(focusKey, hasAttachments);
  /**
   * While the user composes a word with an input method, for example in Japanese, the field must not change. A text
   * that must be added above the typed one, such as a question that couldn't be sent, waits here until the word is
   * finished. Undefined while the field can change at once.
   */
  const textAbove = useRef<string>(undefined);
  const shownKey = useRef('');

  useLayoutEffect(() => {
    textAbove.current = undefined;
    const show = () => {
      const area = field.current;
      const text = readDraft(draftKey);
      if (!area || hasDraftMoved(draftKey)) return;
      const isWaiting = textAbove.current !== undefined && text.endsWith(area.value);
      if (textAbove.current !== undefined)
        textAbove.current = isWaiting ? text.slice(0, text.length - area.value.length) : undefined;
      if (!isWaiting) setFieldText(area, text);
    };
    const stopShowing = draftStore.subscribe(show);
    show();
    // A different draft needs a new undo history, even if it has the same text, or none.
    if (field.current && !hasDraftMoved(shownKey.current)) resetUndoHistory(field.current);
    shownKey.current = draftKey;
    // Register the composer last. This may restore its stored draft at once, and the field must already be ready to
    // show the draft.
    const takeAway = registerComposer({ draftKey, focus: () => field.current?.focus() });
    const syncDraftWithField = () => {
      const area = field.current;
      if (!area || area.value === readDraft(draftKey)) return;
      fitFieldHeight(area);
      writeDraft(draftKey, area.value);
    };
    const looks = isNativePlatform() ? setInterval(syncDraftWithField, FIELD_CHECK_MS) : undefined;
    return () => {
      clearInterval(looks);
      takeAway();
      stopShowing();
    };
  }, [draftKey, field]);

  const updateDraft = ({ currentTarget }: SyntheticEvent<HTMLTextAreaElement>) => {
    fitFieldHeight(currentTarget);
    writeDraft(draftKey, (textAbove.current ?? '') + currentTarget.value);
  };

  return {
    ref: field,
    onInput: updateDraft,
    onCompositionStart() {
      // On computers, a text that returns to the draft waits until the user has finished the composed word. Phones show
      // it at once, because their keyboards compose each word until the next one begins. That would be too late.
      if (!isMobileDevice()) textAbove.current = '';
    },
    onCompositionEnd(event: SyntheticEvent<HTMLTextAreaElement>) {
      updateDraft(event);
      textAbove.current = undefined;
      setFieldText(event.currentTarget, readDraft(draftKey));
    },
  };
}

/** Shows the field in which the user writes a message, with its buttons, attachments and hints. */
export const Composer = memo(function Composer(props: ComposerProps) {
  const { placeholder, onSubmit, isBusy, focusKey, draftKey = '', draft, hasAttachments = false } = props;
  const { attachments, onPaste, menuActions, tools, costHint, hasShortcutHint = false } = props;
  const { t } = useLanguage();
  const fieldProps = useDraftField(draftKey, focusKey, hasAttachments);
  const field = fieldProps.ref;
  const hasText = draftStore(({ texts }) => hasWords(texts[draftKey] ?? ''));
  const hasHandle = draftStore(({ texts }) => (texts[draftKey] ?? '').length >= HANDLE_FROM_LENGTH) && isMobileDevice();
  const hasContent = hasText || hasAttachments;
  const costId = useId();

  useEffect(() => {
    if (draft) prefillDraft(draft, draftKey);
  }, [draft, draftKey]);

  function send() {
    const area = field.current;
    if (!area) return;
    if (isBusy) {
      toasts.loadingToast(t('chat:wait_last_message'));
      return;
    }
    if (!(hasWords(area.value) || hasAttachments)) return;
    const text = area.value;
    // A click has moved the focus to the send button, which disappears now, so the field gets the focus back. Not on
    // phones, where the keyboard would cover the answer.
    if (!isMobileDevice()) area.focus();
    // Empty the draft first, because a question that fails at once puts its text back.
    writeDraft(draftKey, '');
    try {
      onSubmit(text);
    } catch (failure) {
      prependToDraft(text, draftKey);
      throw failure;
    }
  }

  const onFormSubmit = (event: SubmitEvent) => {
    event.preventDefault();
    send();
  };

  const onKeyDown = (event: KeyboardEvent) => {
    if (!isSendKey(event)) return;
    event.preventDefault();
    // A user who holds the key a little too long has sent the text already, and must not be asked to wait.
    if (!event.repeat) send();
  };

  return (
    <form className={styles.composer} inert={props.isInert} onSubmit={onFormSubmit}>
      <div className={styles.frame}>
        {hasHandle && <ComposerResizeHandle field={field} />}
        {hasAttachments && attachments && <div className={styles.attachments}>{attachments}</div>}
        <div className={styles.row}>
          {menuActions && <InputOptionsMenu menuItems={menuActions} />}
          <div className={styles.field}>
            <textarea
              {...fieldProps}
              id={props.fieldId}
              name={props.fieldId}
              rows={1}
              data-test-id="chat_input"
              data-words
              // When a dialog opens, it moves the focus to the element with this attribute.
              data-autofocus={(focusKey !== undefined && !isMobileDevice()) || undefined}
              placeholder={placeholder}
              aria-label={placeholder}
              aria-describedby={costHint && costId}
              onKeyDown={onKeyDown}
              onPaste={onPaste}
            />
          </div>
          {tools && !isBusy && (
            <div className={styles.tools} inert={hasContent}>
              {tools}
            </div>
          )}
          <SendButton isBusy={isBusy} hasContent={hasContent} />
        </div>
      </div>
      {(costHint || hasShortcutHint) && (
        <ComposerHints draftKey={draftKey} costHint={costHint} costId={costId} hasShortcutHint={hasShortcutHint} />
      )}
    </form>
  );
});
