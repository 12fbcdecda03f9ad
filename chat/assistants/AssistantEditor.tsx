// The form that creates or edits an assistant. The form stays open if the service refuses the settings, so that the
// user can correct them.
import { useEffect, useId, useRef, useState } from 'react';
import { useForm } from 'react-hook-form';
import { appConfig } from '~/foundation/config/appConfig';
import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { AppInput } from '~/foundation/ui/controls/AppInput';
import { AppModal } from '~/foundation/ui/controls/AppModal';
import { AutoResizeTextarea } from '~/foundation/ui/controls/AutoResizeTextarea';
import { ConfirmModal } from '~/foundation/ui/controls/ConfirmModal';
import { FormErrorText } from '~/foundation/ui/controls/FormErrorText';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { ChevronDownIcon } from '~/foundation/ui/icons/ChevronDownIcon';
import { CollapseIcon } from '~/foundation/ui/icons/CollapseIcon';
import { ExpandIcon } from '~/foundation/ui/icons/ExpandIcon';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { useUnsavedWarning } from '~/foundation/ui/useUnsavedWarning';
import { ModelSectionsModal } from '~/models/ModelSectionsModal';
import { assistantMenu } from '~/models/modelMenus';
import { getModelLongName } from '~/models/modelNames';
import { createEditorLeftCheck } from '../assistantEditorState';
import { findChat } from '../chatStore';
import styles from './AssistantEditor.module.css';
import { findCreatedAssistant } from './assistantCreation';
import { type AssistantFields, DEFAULT_ASSISTANT_MODEL, fieldsOf, isBotToken, settingsOf } from './assistantFields';
import { BotFields } from './BotFields';
import { SourcesField } from './SourcesField';
import { findLatestAssistantVersion, saveAssistant } from './saveAssistant';
import { createSourceList } from './sourceList';
import { readUnsavedAssistant, useKeepUnsavedAssistant } from './unsavedAssistant';
import { useRefreshAssistant } from './useRefreshAssistant';
import { useSourceState } from './useSourceState';

const NAME_MAX_LENGTH = 100;

interface AssistantEditorProps {
  isOpen: boolean;
  onClose: () => void;
  /** The chat of the assistant to edit. If this is undefined, the form creates an assistant. */
  chatKey?: string;
}

/** Shows the form that edits the assistant of a chat, or creates one. */
export default function AssistantEditor({ isOpen, onClose, chatKey }: AssistantEditorProps) {
  const { t } = useLanguage();
  const [assistant, setAssistant] = useState(() => findLatestAssistantVersion(chatKey));
  const [stored] = useState(() => findChat(chatKey ?? '')?.assistant ?? undefined);
  const form = useForm<AssistantFields>({ defaultValues: fieldsOf(assistant) });
  const [unsaved] = useState(() => readUnsavedAssistant(assistant?.id));
  const [pickedModel, setModel] = useState(unsaved.model);
  const [pickedTimezone, setTimezone] = useState(unsaved.timezone);
  const model = pickedModel ?? (assistant?.model || DEFAULT_ASSISTANT_MODEL);
  const timezone = pickedTimezone ?? (assistant?.timezone || Intl.DateTimeFormat().resolvedOptions().timeZone);
  const [list] = useState(() => createSourceList(assistant?.files, unsaved.list));
  const { hasChanged, isLoading } = useSourceState(list);
  const [isWide, setIsWide] = useState(false);
  const [isPickingModel, setIsPickingModel] = useState(false);
  const [isLeaving, setIsLeaving] = useState(false);
  const nameId = useId();
  const { register, formState } = form;
  // The form library only tracks the values of formState that are read, and `keepDirtyValues` needs dirtyFields, too.
  const { errors, isSubmitting, dirtyFields } = formState;
  const isUnsaved = formState.isDirty || hasChanged;
  useUnsavedWarning(isOpen && isUnsaved);
  const token = form.watch('telegramToken');
  const required = t('validation_error:required');

  useEffect(() => {
    for (const [name, value] of Object.entries(unsaved.fields ?? {}))
      form.setValue(name as keyof AssistantFields, value, { shouldDirty: true });
  }, [unsaved, form]);
  useKeepUnsavedAssistant(isOpen, () => {
    if (!isUnsaved) return undefined;
    const changed = Object.entries(form.getValues()).filter(([name]) => name in dirtyFields);
    return {
      assistantId: (assistant ?? findCreatedAssistant(list))?.id,
      fields: Object.fromEntries(changed),
      model: pickedModel,
      timezone: pickedTimezone,
      list: list.readChanges(),
    };
  });

  useRefreshAssistant(chatKey, (newest) => {
    setAssistant(newest);
    // Fields that the user has changed keep their values.
    form.reset(fieldsOf(newest), { keepDirtyValues: true, keepDirty: true });
    list.renew(newest.files);
  });

  const picked = useRef({});
  picked.current = { model, timezone };
  const written = () => {
    const { sources, typedPage } = list.store.getState();
    return JSON.stringify([form.getValues(), sources, typedPage, picked.current]);
  };
  const isAwaited = useRef(false);
  const save = form.handleSubmit(async (fields) => {
    isAwaited.current = false;
    // If the field for a web address still contains text, the assistant isn't saved yet. Instead, the address is added
    // to the list. If the list contains it already, the service reads the page again. The user sees whether that
    // succeeds, and saves after that. An invalid address stays in the field, and a toast shows the error.
    if (list.addTypedPage()) return;
    const isLeft = createEditorLeftCheck();
    const sent = written();
    if (!(await saveAssistant(settingsOf(fields, model, timezone, assistant), list, assistant)) || isLeft()) return;
    // If the user has changed something during the request, the editor stays open.
    if (written() === sent) onClose();
    else toasts.successToast(t('common:data_updated'));
  });

  function close() {
    // True if the editor opened with settings that were still being saved, and the service has refused them since.
    // These settings exist only in this form, so closing it needs the user's confirmation.
    const isRefused = assistant !== stored && findLatestAssistantVersion(chatKey) === stored;
    // The first attempt to close the editor during a save is ignored, because a successful save closes the editor. The
    // second attempt closes the editor without waiting, after a confirmation if there are unsaved changes.
    if (isSubmitting && !isAwaited.current) isAwaited.current = true;
    else if (isUnsaved || isRefused) setIsLeaving(true);
    else onClose();
  }

  return (
    <AppModal
      isOpen={isOpen}
      onClose={close}
      size={isWide ? '5xl' : 'xl'}
      isSheet
      title={
        <>
          {t(assistant ? 'chat:assistant_edit' : 'chat:assistant_create')}
          <IconButton
            className={styles.resize}
            label={t(isWide ? 'chat:collapse' : 'chat:expand')}
            onClick={() => setIsWide(!isWide)}
          >
            {isWide ? <CollapseIcon size="18px" /> : <ExpandIcon size="18px" />}
          </IconButton>
        </>
      }
      body={
        <form className={styles.form} onSubmit={save} noValidate>
          <a className={styles.guide} href={appConfig.ASSISTANT_GUIDE_URL} target="_blank" rel="noopener noreferrer">
            {t('common:assistant_link_instructions')}
          </a>
          <div className={styles.field}>
            <label htmlFor={nameId}>{t('chat:service_name')}</label>
            <AppInput
              id={nameId}
              data-autofocus
              data-test-id="assistant_name"
              size="md"
              maxLength={NAME_MAX_LENGTH}
              placeholder={t('chat:assistant_placeholder_name')}
              error={Boolean(errors.name)}
              {...register('name', { validate: (name) => name.trim() !== '' || required })}
            />
            <FormErrorText error={errors.name} />
          </div>
          <div className={styles.field}>
            <label htmlFor={`${nameId}-instructions`}>{t('chat:assistant_instructions')}</label>
            <AutoResizeTextarea
              id={`${nameId}-instructions`}
              data-test-id="assistant_instructions"
              className={styles.instructions}
              placeholder={t('chat:assistant_placeholder_instructions')}
              aria-invalid={Boolean(errors.instructions)}
              {...register('instructions', { validate: (text) => text.trim() !== '' || required })}
            />
            <FormErrorText error={errors.instructions} />
          </div>
          <div className={styles.row}>
            <span>{t('common:assistant_model')}</span>
            <button
              type="button"
              className={styles.model}
              aria-haspopup="dialog"
              data-test-id="assistant_model"
              onClick={() => setIsPickingModel(true)}
            >
              {getModelLongName(model, 'assistant') ?? model}
              <ChevronDownIcon size={18} color="currentColor" />
            </button>
          </div>
          <SourcesField list={list} />
          <BotFields form={form} assistant={assistant} timezone={timezone} onTimezoneChange={setTimezone} />
          <p className={styles.note}>{t('chat:assistant_info_deleted')}</p>
          <AppButton
            type="submit"
            size="md"
            bg="var(--buttonPrimary)"
            color="var(--neutral-0)"
            loading={isSubmitting}
            isDisabled={isLoading || (token.trim() !== '' && !isBotToken(token))}
            data-test-id="assistant_submit"
          >
            {t(assistant ? 'chat:save' : 'common:create')}
          </AppButton>
        </form>
      }
    >
      <ModelSectionsModal
        isOpen={isPickingModel}
        onClose={() => setIsPickingModel(false)}
        items={assistantMenu(model)}
        onPick={setModel}
      />
      <ConfirmModal
        isOpen={isOpen && isLeaving}
        onClose={() => setIsLeaving(false)}
        onConfirm={onClose}
        size="xs"
        message={<b className={styles.leaving}>{t('chat:warningModalTitle')}</b>}
      />
    </AppModal>
  );
}
