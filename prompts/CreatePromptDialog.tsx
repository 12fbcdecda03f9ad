import { type SubmitEvent, useState } from 'react';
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

interface CreatePromptDialogProps {
  isOpen: boolean;
  onClose: () => void;
  onCreated: (prompt: Prompt) => void;
}

/** Lets the user write a prompt and save it. Until it is saved, its text stays, even while the dialog is closed. */
export function CreatePromptDialog({ isOpen, onClose, onCreated }: CreatePromptDialogProps) {
  const { t } = useLanguage();
  const [text, setText] = useState('');
  const [isSaving, setIsSaving] = useState(false);
  const isEmpty = text.trim() === '';
  useUnsavedWarning(isOpen && !isEmpty);

  const submit = async (event?: SubmitEvent) => {
    event?.preventDefault();
    if (isEmpty || isSaving) return;
    setIsSaving(true);
    const prompt = await createPrompt(text);
    setIsSaving(false);
    if (!prompt) return;
    // If the user has changed the text during the request, it stays for the next prompt.
    setText((latest) => (latest === text ? '' : latest));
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
            maxLength={PROMPT_MAX_LENGTH}
            placeholder={t('chat:new_promt')}
            aria-label={t('chat:new_promt')}
            value={text}
            onChange={({ target }) => setText(target.value)}
            onKeyDown={(event) => {
              if (!isSendKey(event)) return;
              event.preventDefault();
              submit();
            }}
          />
          <span className={styles.keys} dir="auto">
            <Markup of="chat:new_line" />
          </span>
          <AppButton
            type="submit"
            bg="var(--buttonPrimary)"
            color="var(--neutral-0)"
            loading={isSaving}
            isDisabled={isEmpty}
            data-test-id="prompt_create"
          >
            {t('common:create')}
          </AppButton>
        </form>
      }
    />
  );
}
