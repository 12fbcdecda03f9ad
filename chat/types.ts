// Types of chats and folders: as the service sends them, and as the store keeps them.

import type { Attachments } from '~/attachments/attachments';
import type { HttpError } from '~/foundation/http/httpError';
import type { Attachment, ChatMessage } from '~/messages/types';
import type { Prompt } from '~/prompts/types';
import type { Assistant } from './assistantTypes';

export interface ServerMessage {
  id: number;
  /** Can be missing, for example in a message that consists only of pictures. */
  text?: string | null;
  type: 'assistant' | 'user';
  model?: string;
  file?: Attachment | null;
  files?: Attachment[] | null;
  createdAt?: string;
}

/** A chat as the service sends it. The service calls a chat a context, and spells "prompt" as "promt". */
export interface ServerChat {
  id: number;
  title: string | null;
  model: string;
  folderId?: number | null;
  promtId?: number | null;
  promt?: Prompt | null;
  category?: string | null;
  /** Where the chat was created: 1 is this site, 2 is the browser extension. */
  from?: 1 | 2;
  isPinned?: boolean;
  isHideButtons?: boolean;
  pluginType?: string | null;
  assistant?: Assistant | null;
  messages?: ServerMessage[];
}

export interface ServerFolder {
  id: number;
  name: string;
  model?: string | null;
  promtId?: number | null;
  promt?: Prompt | null;
  chats?: ServerChat[] | null;
}

/** A question's text and attachments, kept so that the question can be sent again or return to the composer. */
export interface QuestionWithAttachments {
  /** The client's id of the question's message. */
  id: string;
  text: string;
  attachments: Attachments;
  /** An incomplete answer to this question. "Repeat" has deleted it, so that the model doesn't read both. */
  halfAnswer?: ChatMessage;
}

/** The state of a chat's last question. Each chat has its own state, so that an error never shows in another chat. */
export interface SendState {
  /**
   * The chat waits for an answer, and no text is arriving yet. After "Repeat", the old incomplete answer may still be
   * visible.
   */
  isAwaitingAnswer: boolean;
  /** The answer is still growing. */
  isStreamRunning: boolean;
  error: HttpError | null;
  question: QuestionWithAttachments | null;
  /** Links in the question. The chat asks the user whether the service should read their pages. */
  linksToConfirm: string[];
  hasStreamingError: boolean;
}

/** A chat as the page keeps it, with its messages and the state of its last question. */
export interface Chat {
  /** Identifies the chat on this page. It stays the same until the page is closed or reloaded. */
  key: string;
  /** The service's id. It is 0 until the service has created the chat. */
  id: number;
  title: string;
  /** The last title that the client has given the chat by itself, to tell it from a title that the user has chosen. */
  automaticTitle?: string;
  /**
   * The subject by which the list of chats was filtered when the chat was begun. The list of this subject goes on
   * showing the chat, whatever subject the chat gets.
   */
  begunUnder?: string;
  model: string;
  /** The model that the user has picked for a new chat. No longer valid if `model` has changed since. */
  pickedModel?: string;
  /** 0 if the chat is in no folder. */
  folderId: number;
  promptId: number | null;
  prompt: Prompt | null;
  category: string;
  from: 1 | 2;
  isPinned: boolean;
  pluginType?: string | null;
  assistant: Assistant | null;
  messages: ChatMessage[];
  /** False until the chat's messages are loaded. */
  hasLoadedMessages: boolean;
  /**
   * Until this time, the service may still store a question that the user has already deleted, and its answer. So the
   * client loads the messages again before it sends the next question. Otherwise the late answer could be taken for the
   * answer to the next question.
   */
  mayStoreDeletedUntil?: number;
  /** Why the messages could not be loaded. */
  loadFailure?: HttpError;
  isLoadingMessages: boolean;
  /** The chat is being renamed, pinned, moved, cleared or deleted. */
  isSaving: boolean;
  isDeletingMessages: boolean;
  hasUnreadMessage: boolean;
  /** The user has deleted the chat, so it is hidden. It is shown again if the deletion is undone or fails. */
  isBeingDeleted: boolean;
  send: SendState;
}

/** A folder of the chat list, as the page keeps it. */
export interface Folder {
  id: number;
  name: string;
  /** The model of the folder's new chats. Null stands for the user's default model. */
  model: string | null;
  promptId: number | null;
  prompt: Prompt | null;
  isSaving: boolean;
}

/** Which chats the list shows. The address contains it as "default_filter". */
export type ChatFilter = 'all' | 'site' | 'extension' | 'assistant' | 'realtime';

/** The body of a request that sends a question without photos. */
export interface SendMessageBody {
  text: string;
  chatId: number;
  withPotentialQuestions?: boolean;
  fileId?: string | number;
  promtId?: number;
  linksToParse?: string[];
  assistantId?: number;
  model?: string;
}

/** A complete answer that wasn't streamed. */
export interface ChatAnswer {
  answer: string;
  chatModel: string;
  potentialQuestions?: string[];
}
