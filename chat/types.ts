// Chats and folders: as the service sends them, and as the store keeps them.

import type { Attachments } from '~/attachments/attachments';
import type { HttpError } from '~/foundation/http/httpError';
import type { Attachment, ChatMessage } from '~/messages/types';
import type { Prompt } from '~/prompts/types';
import type { Assistant } from './assistants/types';

export interface ServerMessage {
  id: number;
  text: string;
  type: 'assistant' | 'user';
  model?: string;
  file?: Attachment | null;
  files?: Attachment[] | null;
  createdAt?: string;
}

/** The service calls a chat a context, and writes "promt". */
export interface ServerChat {
  id: number;
  title: string;
  model: string;
  folderId?: number | null;
  promtId?: number | null;
  promt?: Prompt | null;
  category?: string | null;
  /** 1 this site, 2 the browser extension. */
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
  chats?: ServerChat[];
}

/** What a chat was asked last, with all that is needed to ask it again. */
export interface QuestionWithAttachments {
  /** Of its message. */
  id: string;
  text: string;
  attachments: Attachments;
}

/** What a chat's last sending came to. Each chat has its own, so that one chat's failure never shows in another. */
export interface SendState {
  /** An answer is awaited and nothing of it has come. */
  isAwaitingAnswer: boolean;
  /** The last message is still being written. */
  isStreamRunning: boolean;
  error: HttpError | null;
  question: QuestionWithAttachments | null;
  /** Addresses in a text that waits for the user to say whether their pages are to be read. */
  linksToConfirm: string[];
  hasStreamingError: boolean;
}

export interface Chat {
  /** By which this page knows the chat, for as long as it lives. */
  key: string;
  /** The service's; 0 until it has given one. */
  id: number;
  title: string;
  /** The last title that this page gave by itself. Any other is the user's own. */
  automaticTitle?: string;
  /** The subject that the list showed when the chat was begun: it stands there too, whatever it is about. */
  begunUnder?: string;
  model: string;
  /** 0 outside of folders. */
  folderId: number;
  promptId: number | null;
  prompt: Prompt | null;
  category: string;
  from: 1 | 2;
  isPinned: boolean;
  pluginType?: string | null;
  assistant: Assistant | null;
  messages: ChatMessage[];
  /** False until the chat's messages were asked for. */
  hasLoadedMessages: boolean;
  /** A question was deleted that was still open: until then the service may store it all the same, with its answer. */
  mayStoreDeletedUntil?: number;
  /** Why they could not be loaded. */
  loadFailure?: HttpError;
  isLoadingMessages: boolean;
  /** A change of the chat itself is on its way to the service. */
  isSaving: boolean;
  isDeletingMessages: boolean;
  hasUnreadMessage: boolean;
  /** Hidden while its deletion can still be undone. */
  isBeingDeleted: boolean;
  send: SendState;
}

export interface Folder {
  id: number;
  name: string;
  /** The model of the folder's new chats; null: the user's own. */
  model: string | null;
  promptId: number | null;
  prompt: Prompt | null;
  isSaving: boolean;
}

/** Which chats the list shows; the address keeps it under "default_filter". */
export type ChatFilter = 'all' | 'site' | 'extension' | 'assistant' | 'realtime';

/** The body of every message that is sent. */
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

/** A finished answer that was not streamed. */
export interface ChatAnswer {
  answer: string;
  chatModel: string;
  potentialQuestions?: string[];
}
