/*
 * Connects the model dialog to the open chat: the chat's model goes in as the selection, and a
 * picked one goes to `changeModel`.
 */
import { NEW_CHAT_ID } from '~/foundation/config/appConstants';
import { useLanguage } from '~/foundation/shell/language';
import { ModelPickerModal } from '~/models/ModelPickerModal';
import { changeModel } from '../chatChanges';
import { currentChat } from '../openedChat';

const pick = ([model]: string[]) => {
  // Only the first picked model counts, and an empty list changes nothing. The chat is looked up
  // again at this moment.
  if (model) changeModel(currentChat(), model);
};

interface ChatModelPickerProps {
  isOpen: boolean;
  onClose: () => void;
}

/** The chat is looked up as the dialog opens: nothing changes it meanwhile. */
export function ChatModelPicker({ isOpen, onClose }: ChatModelPickerProps) {
  const { t } = useLanguage();
  const { id, model } = currentChat();
  return (
    <ModelPickerModal
      isOpen={isOpen}
      onClose={onClose}
      kind="chat"
      selected={[model]}
      onPick={pick}
      title={t(id === NEW_CHAT_ID ? 'common:select_model' : 'common:selecting_chat_model')}
    />
  );
}
