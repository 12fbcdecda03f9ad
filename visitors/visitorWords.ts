import { ROOT_FOLDER_ID } from '~/chat/chatIds';
import { passOnDraft } from '~/chat/drafts/dropDrafts';
import { newChatOf } from '~/chat/openedChat';
import { FREE_CHAT_DRAFT } from './freeChatStore';

/** What a visitor was about to ask when he signed up goes on in his new chat. */
export const passOnVisitorWords = (): void => void passOnDraft(FREE_CHAT_DRAFT, newChatOf(ROOT_FOLDER_ID).key);
