// The dialog in which several models answer side by side.
import { useCallbackRef } from '@mantine/hooks';
import { useEffect, useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { AppModal } from '~/foundation/ui/controls/AppModal';
import { PlusSquareIcon } from '~/foundation/ui/icons/PlusSquareIcon';
import { ModelPickerModal } from '~/models/picker/ModelPickerModal';
import { changeModel } from '../changes/chatChanges';
import { deleteChats } from '../changes/deleteChats';
import { openChat } from '../chatAddress';
import { findChat } from '../chatStore';
import { FirstQuestion } from './FirstQuestion';
import styles from './ModelWindow.module.css';
import { addPane, closeAllPanes, closePane, MAX_TEXT_MODELS, useAddablePaneCount, useShownPanes } from './modelPanes';
import { PaneRow } from './PaneRow';

interface ModelWindowProps {
  isOpen: boolean;
  onClose: () => void;
  /** The models that get the first question. */
  models: readonly string[];
  onChooseModels: (models: string[]) => void;
  /** The folder of the new chats. */
  folderId: number;
}

/** What a model is being chosen for: the first question, another pane, or the pane of a chat. */
type Choice = 'question' | 'pane' | { chatKey: string };

/** Shows the dialog in which several models answer the same question side by side. */
export default function ModelWindow({ isOpen, onClose, models, onChooseModels, folderId }: ModelWindowProps) {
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

  const pick = (picked: string[]) => {
    if (choice === 'question') onChooseModels(picked);
    else if (choice === 'pane') for (const model of picked) addPane(model, folderId);
    else if (picked[0]) changeModel(choice.chatKey, picked[0]);
  };

  const selected = choice === 'question' ? models : choice === 'pane' ? [] : [findChat(choice.chatKey)?.model ?? ''];
  const mostModels = choice === 'question' ? MAX_TEXT_MODELS : choice === 'pane' ? freePlaces : 1;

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
            <h2>{t('chat:use_multi_model')}</h2>
            {chatKeys.length > 0 && freePlaces > 0 && (
              <button type="button" className={styles.add} data-test-id="add_pane" onClick={() => chooseFor('pane')}>
                <PlusSquareIcon color="currentColor" />
                {t('common:add')}
              </button>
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
      <ModelPickerModal
        isOpen={isChoosing}
        onClose={() => setIsChoosing(false)}
        kind="chat"
        selected={selected}
        maxModels={mostModels}
        onPick={pick}
        title={t(choice === 'question' ? 'common:select_model' : 'common:selecting_chat_model')}
      />
    </AppModal>
  );
}
