/*
 * Shows a modal form whose fields live in local state until the user submits them. With a folder
 * it saves changes to that folder, otherwise it creates one, and the titles and button text follow
 * the same choice. The model is picked in a second modal on top, and the prompt in a picker inside
 * the form. A successful save closes the form.
 */
import { type FormEvent, useId, useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { AppInput } from '~/foundation/ui/controls/AppInput';
import { AppModal } from '~/foundation/ui/controls/AppModal';
import { ModelSwitcherButton } from '~/models/ModelSwitcherButton';
import { ModelPickerModal } from '~/models/picker/ModelPickerModal';
import { PromptPicker } from '~/prompts/PromptPicker';
import { createFolder, editFolder } from '../changes/folders';
import type { Folder } from '../types';
import styles from './FolderForm.module.css';

/**
 * Applied through the input's `maxLength`, which stops the user from typing more.
 */
const NAME_MAX_LENGTH = 100;

interface FolderFormProps {
  isOpen: boolean;
  onClose: () => void;
  /** The folder to edit. If this is undefined, the form creates a folder. */
  folder?: Folder;
}

/**
 * Creates or edits a folder: its name, and the model and prompt of its new chats. If the folder can't be saved, the
 * form stays open, so that the user can correct the fields.
 */
export function FolderForm({ isOpen, onClose, folder }: FolderFormProps) {
  const { t } = useLanguage();
  const nameId = useId();
  // The three fields read `folder` only on mount, so a later change of the prop doesn't reach
  // them. `ListDialogs` gives each opening a new key, which makes the form start again from the
  // folder it was given.
  const [name, setName] = useState(folder?.name ?? '');
  // `null` stands for the default model: the button then shows the default label, and the picker
  // opens with nothing selected.
  const [model, setModel] = useState(folder?.model ?? null);
  const [prompt, setPrompt] = useState(folder?.prompt ?? null);
  // The picker hands back a list, whose first entry becomes `model`. An empty list sets the model
  // back to `null`.
  const [isPickingModel, setIsPickingModel] = useState(false);
  const [isSaving, setIsSaving] = useState(false);

  const submit = async (event: FormEvent) => {
    // Without this, the browser would submit the form itself and load the page again.
    event.preventDefault();
    // A name of spaces alone counts as empty. The second check keeps a repeated submit from
    // creating the folder twice while the first request is still running.
    if (!name.trim() || isSaving) return;
    setIsSaving(true);
    const settings = { name, model, promptId: prompt?.id ?? null, prompt };
    const isSaved = folder ? await editFolder(folder.id, settings) : await createFolder(settings);
    // Comes before the result is checked, so that after a refused save the button stops loading
    // and the user can try again.
    setIsSaving(false);
    if (isSaved) onClose();
  };

  return (
    <AppModal
      isOpen={isOpen}
      onClose={onClose}
      size="md"
      title={t(folder ? 'chat:change_folder_settings' : 'chat:folder_create')}
      body={
        <form className={styles.form} onSubmit={submit}>
          <label className={styles.name} htmlFor={nameId}>
            {t('chat:service_name')}
            <AppInput
              id={nameId}
              size="md"
              data-autofocus
              data-words
              placeholder={t('chat:folder_name')}
              maxLength={NAME_MAX_LENGTH}
              value={name}
              data-test-id="folder_name"
              onChange={({ target }) => setName(target.value)}
            />
          </label>
          <div className={styles.choices} data-has-model={model !== null || undefined}>
            <ModelSwitcherButton
              models={model ?? []}
              name={model ? undefined : t('common:model_label_is_default')}
              onOpen={() => setIsPickingModel(true)}
            />
            <PromptPicker promptId={prompt?.id ?? null} prompt={prompt} onPick={setPrompt} />
          </div>
          <AppButton
            type="submit"
            bg="var(--buttonPrimary)"
            color="var(--neutral-0)"
            loading={isSaving}
            isDisabled={!name.trim()}
            data-test-id="folder_submit"
          >
            {t(folder ? 'chat:save' : 'common:create')}
          </AppButton>
        </form>
      }
    >
      <ModelPickerModal
        isOpen={isPickingModel}
        onClose={() => setIsPickingModel(false)}
        kind="chat"
        title={t('common:selecting_folder_model')}
        selected={model ? [model] : []}
        onPick={([picked]) => setModel(picked ?? null)}
      />
    </AppModal>
  );
}
