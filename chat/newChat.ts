// Creates new chats, and defines the state with which every chat begins.
import { randomUuid } from '~/foundation/format/randomUuid';
import { userStore } from '~/foundation/shell/user';
import { CHAT_FROM_SITE, DEFAULT_CHAT_CATEGORY, NEW_CHAT_ID, ROOT_FOLDER_ID } from './chatIds';
import type { Chat, Folder, SendState } from './types';

/** The state of a chat that awaits no answer and shows no error. */
export const IDLE_SEND_STATE: SendState = {
  isAwaitingAnswer: false,
  isStreamRunning: false,
  error: null,
  question: null,
  linksToConfirm: [],
  hasStreamingError: false,
};

/** Every chat starts in this state: nothing is being loaded, saved, deleted or sent. */
export const INITIAL_CHAT_STATE = {
  isLoadingMessages: false,
  isSaving: false,
  isDeletingMessages: false,
  hasUnreadMessage: false,
  isBeingDeleted: false,
  send: IDLE_SEND_STATE,
};

/** Returns the user's default model. New chats begin with this model, unless their folder has another one. */
export const defaultModel = (): string => userStore.getState().user?.currentChatModelWeb ?? '';

/** Returns the model that the user has picked for a new chat, if the chat still has it. */
export const pickedModelOf = (chat: Chat | undefined): string | undefined =>
  chat?.id === NEW_CHAT_ID && chat.pickedModel === chat.model ? chat.pickedModel : undefined;

/** Creates an empty chat on this page. The service creates the chat later, for example for the first question. */
export function createNewChat(folder?: Folder): Chat {
  return {
    ...INITIAL_CHAT_STATE,
    id: NEW_CHAT_ID,
    key: randomUuid(),
    title: '',
    model: folder?.model || defaultModel(),
    folderId: folder?.id ?? ROOT_FOLDER_ID,
    promptId: folder?.promptId ?? null,
    prompt: folder?.prompt ?? null,
    category: DEFAULT_CHAT_CATEGORY,
    from: CHAT_FROM_SITE,
    isPinned: false,
    assistant: null,
    messages: [],
    hasLoadedMessages: true,
  };
}
