// The texts that an empty chat shows.
import { useEffect } from 'react';
import { appConfig } from '~/foundation/config/appConfig';
import { useLanguage } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { openAssistantEditor } from '../assistantEditorState';
import type { Assistant } from '../assistantTypes';
import { openChat } from '../chatAddress';
import { chatStore } from '../chatStore';
import { loadShownList } from '../list/loadChats';
import { listView, useIsLoadingChats } from '../list/shownChats';
import styles from './Greeting.module.css';

/** Shows the welcome text of an empty chat. */
export function Greeting({ assistant }: { assistant: Assistant | null }) {
  const { t } = useLanguage();
  const { displayedUsername = '' } = useUserContext();
  return assistant
    ? t('chat:assistant_welcome_message', { name: assistant.name })
    : t('chat:welcome_message', { name: displayedUsername });
}

/**
 * Shown in place of a chat while the chat list shows the assistants, but no assistant's chat is open. Opens the chat of
 * the first assistant, or offers to create an assistant if the user has none. If the assistants couldn't be loaded,
 * offers to load them again.
 */
export function NoAssistant() {
  const { t } = useLanguage();
  const isLoading = useIsLoadingChats();
  const isLoaded = chatStore(({ lists }) => lists.assistant !== undefined);
  const firstId = chatStore((state) => listView('assistant', state).chats[0]?.id);

  useEffect(() => {
    if (firstId) openChat({ chatId: firstId }, { inPlace: true });
  }, [firstId]);

  if (isLoading || firstId) return null;
  if (!isLoaded) {
    return (
      <div className={styles.noAssistant}>
        {t('common:unknown_error_repeat')}
        <AppButton onClick={loadShownList}>{t('common:repeat')}</AppButton>
      </div>
    );
  }
  return (
    <div className={styles.noAssistant}>
      {t('chat:assistant_first_message')}
      <a href={appConfig.ASSISTANT_GUIDE_URL} target="_blank" rel="noopener noreferrer">
        {t('common:assistant_link_instructions')}
      </a>
      <AppButton
        bg="var(--buttonPrimary)"
        color="var(--neutral-0)"
        data-test-id="assistant_create"
        onClick={() => openAssistantEditor()}
      >
        {t('chat:assistant_create')}
      </AppButton>
    </div>
  );
}
