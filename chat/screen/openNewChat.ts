import { openChat, readChatAddress } from '../chatAddress';
import { NEW_CHAT_ID } from '../chatIds';

/** Among the assistants there is no new chat, so they are left for it. */
export function openNewChat(): void {
  const isAmongAssistants = readChatAddress().filter === 'assistant';
  openChat({ chatId: NEW_CHAT_ID, filter: isAmongAssistants ? 'all' : undefined });
}
