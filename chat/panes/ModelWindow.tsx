// The dialog in which several models answer side by side.
import { useCallbackRef } from '@mantine/hooks';
import { useEffect, useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { AppModal } from '~/foundation/ui/controls/AppModal';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { LineIcon } from '~/foundation/ui/icons/LineIcon';
import { ModelPickerModal } from '~/models/picker/ModelPickerModal';
import type { ModelPickerProps } from '~/models/picker/pickerTypes';
import { changeModel } from '../changes/chatChanges';
import { deleteChats } from '../changes/deleteChats';
import { openChat } from '../chatAddress';
import { findChat } from '../chatStore';
import { FirstQuestion } from './FirstQuestion';
import styles from './ModelWindow.module.css';
import {
  addPane,
  closeAllPanes,
  closePane,
  MAX_TEXT_MODELS,
  modelPaneStore,
  useAddablePaneCount,
  useShownPanes,
} from './modelPanes';
import { PaneRow } from './PaneRow';

interface ModelWindowProps {
  isOpen: boolean;
  onClose: () => void;
  /** The models that get the first question. */
  models: readonly string[];
  /** The model of the chat below the dialog. "Reset" selects this model alone. */
  resetTo: readonly string[];
  onChooseModels: (models: string[]) => void;
  /** The folder of the new chats. */
  folderId: number;
}

/** What a model is being chosen for: the first question, another pane, or the pane of a chat. */
type Choice = 'question' | 'pane' | { chatKey: string };

type ChoiceProps = Omit<ModelPickerProps, 'isOpen' | 'kind'>;

/** Shows the dialog in which several models answer the same question side by side. */
export default function ModelWindow(props: ModelWindowProps) {
  const { isOpen, onClose, models, resetTo, onChooseModels, folderId } = props;
  const { t } = useLanguage();
  const chatKeys = useShownPanes();
  const [choice, setChoice] = useState<Choice>('question');
  const [isChoosing, setIsChoosing] = useState(false);
  const freePlaces = useAddablePaneCount();

  const chooseFor = useCallbackRef((next: Choice) => {
    setChoice(next);
    setIsChoosing(true);
  });

  const chooseForPane = useCallbackRef((chatKey: string) => chooseFor({ chatKey }));

  // Closes the panes when the user leaves the page, so that the dialog begins with a new question next time.
  useEffect(() => () => closeAllPanes(), []);

  const close = (openedKey?: string) => {
    closeAllPanes(openedKey);
    onClose();
  };

  const openOnPage = useCallbackRef((chatKey: string) => {
    const chat = findChat(chatKey);
    if (chat) openChat({ chatId: chat.id, folderId: chat.folderId });
    close(chatKey);
  });

  /** Removes a pane, with or without deleting its chat. If it was the last pane, the dialog closes. */
  const remove = (chatKey: string, removeChat: (chatKey: string) => void) => {
    removeChat(chatKey);
    if (chatKeys.length === 1) close();
  };
  const removePane = useCallbackRef((chatKey: string) => remove(chatKey, closePane));
  const deletePane = useCallbackRef((chatKey: string) => remove(chatKey, (key) => deleteChats([key])));

  const closePicker = () => setIsChoosing(false);

  const pickerForQuestion: ChoiceProps = {
    title: t('common:select_model'),
    selected: models,
    several: { max: MAX_TEXT_MODELS, resetTo, onSelect: (ticked) => modelPaneStore.setState({ models: ticked }) },
    onPick: onChooseModels,
    onClose: () => {
      closePicker();
      if (models.length < 2) close();
    },
  };

  const pickerForNewPane: ChoiceProps = {
    title: t('common:selecting_chat_model'),
    selected: [],
    added: { count: MAX_TEXT_MODELS - freePlaces, max: MAX_TEXT_MODELS },
    onPick: ([model = '']) => {
      void addPane(model, folderId);
      if (freePlaces === 1) closePicker();
    },
    onClose: closePicker,
  };

  const pickerForPane = (chatKey: string): ChoiceProps => ({
    title: t('common:selecting_chat_model'),
    selected: [findChat(chatKey)?.model ?? ''],
    onPick: ([model = '']) => changeModel(chatKey, model),
    onClose: closePicker,
  });

  const pickerProps =
    choice === 'question' ? pickerForQuestion : choice === 'pane' ? pickerForNewPane : pickerForPane(choice.chatKey);

  return (
    <AppModal
      isOpen={isOpen}
      onClose={() => close()}
      size="full"
      title={t('chat:use_multi_model')}
      hideHeader
      paddingTop={0}
      paddingLeft={0}
      paddingRight={0}
      paddingBottom={0}
      body={
        <div className={styles.window}>
          <div className={styles.bar}>
            {chatKeys.length > 0 && freePlaces > 0 && (
              <IconButton
                size={40}
                className={styles.add}
                label={t('common:add')}
                data-test-id="add_pane"
                onClick={() => chooseFor('pane')}
              >
                <LineIcon viewBox="0 0 24 24" stroke={1.5} color="currentColor">
                  <path d="M12 5v14M5 12h14" />
                </LineIcon>
              </IconButton>
            )}
          </div>
          {chatKeys.length > 0 && (
            <PaneRow
              chatKeys={chatKeys}
              onChooseModel={chooseForPane}
              onOpen={openOnPage}
              onDelete={deletePane}
              onClose={removePane}
            />
          )}
          {/* Not rendered while the dialog fades out, because the question field would appear and take the focus. */}
          {isOpen && (
            <FirstQuestion
              models={models}
              folderId={folderId}
              onChooseModels={() => chooseFor('question')}
              paneKey={chatKeys[0]}
            />
          )}
        </div>
      }
    >
      <ModelPickerModal isOpen={isChoosing} kind="chat" {...pickerProps} />
    </AppModal>
  );
}
