// Lets the user choose the model of the open chat. If the user chooses several models, another dialog opens, whose code
// loads when it is first needed.
import { useEffect, useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { lazyDialog, lazyOverlay } from '~/foundation/ui/lateParts/lazyPart';
import { ModelPickerModal } from '~/models/picker/ModelPickerModal';
import { changeModel } from '../changes/chatChanges';
import { NEW_CHAT_ID } from '../chatIds';
import { currentChat } from '../openedChat';
import {
  keepMultiModelDraft,
  MAX_TEXT_MODELS,
  modelPaneStore,
  moveMultiModelDraftToChat,
  takeBackMultiModelDraft,
} from '../panes/modelPanes';

const loadWindow = () => import('../panes/ModelWindow');
const ChosenWindow = lazyDialog(loadWindow);
/**
 * Used when the dialog for several models opens again after a reload, with the user's draft. Shows no loading notice,
 * because `DialogLoadingNotice` would cancel the dialog when the user clicks or types.
 */
const RestoredWindow = lazyOverlay(loadWindow);

interface ModelChoiceProps {
  isOpen: boolean;
  onClose: () => void;
}

/** Shows the dialogs in which the user chooses the chat's model, or asks several models at once. */
export function ModelChoice({ isOpen, onClose }: ModelChoiceProps) {
  const { t } = useLanguage();
  const several = modelPaneStore(({ models }) => models);
  const isWindowOpen = modelPaneStore((state) => state.isOpen);
  const ModelWindow = modelPaneStore(({ isRestored }) => isRestored) ? RestoredWindow : ChosenWindow;
  useEffect(keepMultiModelDraft, []);
  useEffect(() => {
    if (!isWindowOpen) return;
    // The chat's key is read when the dialog opens. If the browser's Back closes the dialog, the address may already
    // name another chat at that moment.
    const { key } = currentChat();
    takeBackMultiModelDraft(key);
    return () => moveMultiModelDraftToChat(key);
  }, [isWindowOpen]);
  // Read without listening for changes, because the user can't open another chat while a dialog is open.
  const chat = currentChat();
  const isNew = chat.id === NEW_CHAT_ID;
  // Empty if the user has no default model and hasn't chosen one.
  const own = [chat.model].filter(Boolean);
  // What the user has ticked changes the chat only when they apply it. It is forgotten when the chat gets another model.
  const [ticked, setTicked] = useState<{ chatModel: string; models: readonly string[] }>();
  const selected = isNew && ticked?.chatModel === chat.model ? ticked.models : own;

  const closePicker = () => {
    // When the picker opens again, a single ticked model would look like the one that the chat uses.
    if (selected.length < 2) setTicked(undefined);
    onClose();
  };

  const closeWindow = () => {
    modelPaneStore.setState({ isOpen: false });
    setTicked(undefined);
  };

  const pick = (models: string[]) => {
    modelPaneStore.setState({ isOpen: models.length > 1 });
    if (models.length > 1) modelPaneStore.setState({ models });
    else if (models[0]) changeModel(currentChat().key, models[0]);
  };

  return (
    <>
      <ModelPickerModal
        isOpen={isOpen}
        onClose={closePicker}
        kind="chat"
        selected={selected}
        several={
          isNew
            ? {
                max: MAX_TEXT_MODELS,
                resetTo: own,
                onSelect: (models) => setTicked({ chatModel: chat.model, models }),
              }
            : undefined
        }
        onPick={pick}
        title={t(isNew ? 'common:select_model' : 'common:selecting_chat_model')}
      />
      {/* Without a default model, "Reset" leaves no model in the open dialog. */}
      {(isWindowOpen || several.length > 0) && (
        <ModelWindow
          isOpen={isWindowOpen}
          onClose={closeWindow}
          models={several}
          resetTo={own}
          onChooseModels={pick}
          folderId={chat.folderId}
        />
      )}
    </>
  );
}
