/*
 * Keeps the draft of a new prompt in a module-level store that is copied to session storage, and
 * turns it into a saved prompt. The form's submit event and the send key both lead to `submit`,
 * which checks the text and calls `createPrompt`. On success, the draft is cleared, the dialog
 * closes and the caller gets the new prompt. If `createPrompt` returns nothing, the dialog stays
 * open with its text, so the user can try again.
 */
import { type SubmitEvent, useState } from 'react';
import { create } from 'zustand';
import { storageKeys } from '~/foundation/config/storageKeys';
import { sessionStore } from '~/foundation/native/storage';
import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { AppModal } from '~/foundation/ui/controls/AppModal';
import { AutoResizeTextarea } from '~/foundation/ui/controls/AutoResizeTextarea';
import { Markup } from '~/foundation/ui/Markup';
import { isSendKey } from '~/foundation/ui/sendKey';
import { useUnsavedWarning } from '~/foundation/ui/useUnsavedWarning';
import styles from './CreatePromptDialog.module.css';
import { createPrompt } from './promptStore';
import type { Prompt } from './types';

const PROMPT_MAX_LENGTH = 4000;

/** The text of the prompt that isn't saved yet. It outlives this dialog and a reload of the page. */
const textStore = create(() => sessionStore.getItem(storageKeys.UNSAVED_PROMPT) ?? '');
// Subscribed once, when the module loads, so the storage follows the draft whether or not a dialog
// is mounted.
textStore.subscribe((text) => sessionStore.setItem(storageKeys.UNSAVED_PROMPT, text));

interface CreatePromptDialogProps {
  isOpen: boolean;
  onClose: () => void;
  onCreated: (prompt: Prompt) => void;
}

/** Lets the user write a prompt and save it. Until it is saved, its text stays, even while the dialog is closed. */
export function CreatePromptDialog({ isOpen, onClose, onCreated }: CreatePromptDialogProps) {
  const { t } = useLanguage();
  const text = textStore();
  const [isSaving, setIsSaving] = useState(false);
  const isEmpty = text.trim() === '';
  // Exactly 4000 characters are still allowed. The field itself doesn't cut longer text, so 4001
  // characters show the counter and block saving.
  const isTooLong = text.length > PROMPT_MAX_LENGTH;
  useUnsavedWarning(isOpen && !isEmpty);

  const submit = async (event?: SubmitEvent) => {
    event?.preventDefault();
    // The send key calls this function directly, so disabling the button wouldn't be enough to
    // stop it.
    if (isEmpty || isTooLong || isSaving) return;
    setIsSaving(true);
    const prompt = await createPrompt(text);
    setIsSaving(false);
    if (!prompt) return;
    // If the user has changed the text during the request, it stays for the next prompt.
    if (textStore.getState() === text) textStore.setState('');
    onClose();
    onCreated(prompt);
  };

  return (
    <AppModal
      isOpen={isOpen}
      onClose={onClose}
      size="3xl"
      title={t('chat:create_promt')}
      body={
        <form className={styles.form} onSubmit={submit}>
          <AutoResizeTextarea
            data-autofocus
            data-test-id="prompt_text"
            minRows={3}
            aria-invalid={isTooLong}
            placeholder={t('chat:new_promt')}
            aria-label={t('chat:new_promt')}
            value={text}
            onChange={({ target }) => textStore.setState(target.value)}
            onKeyDown={(event) => {
              if (!isSendKey(event)) return;
              // Otherwise the key would also have its usual effect in the field, such as a line
              // break.
              event.preventDefault();
              submit();
            }}
          />
          {isTooLong && (
            <small className={styles.count}>
              {text.length}/{PROMPT_MAX_LENGTH}
            </small>
          )}
          <span className={styles.keys} dir="auto">
            <Markup of="chat:new_line" />
          </span>
          <AppButton
            type="submit"
            bg="var(--buttonPrimary)"
            color="var(--neutral-0)"
            loading={isSaving}
            isDisabled={isEmpty || isTooLong}
            data-test-id="prompt_create"
          >
            {t('common:create')}
          </AppButton>
        </form>
      }
    />
  );
}
