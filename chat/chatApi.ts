// Requests for chats and folders. The service calls a chat a context.
import { appConfig } from '~/foundation/config/appConfig';
import { httpClient } from '~/foundation/http/httpClient';
import { retryWhenResponseLost } from '~/foundation/http/lostResponse';
import type { ServerChat, ServerFolder } from './types';

/**
 * What the service needs to create a chat. It is also stored in the session storage until the chat exists
 * (`CreationRequest`), so the fields must keep their names.
 */
export interface NewChat {
  title: string;
  chatModel: string;
  pluginType?: string | null;
  folderId?: number;
  promtId?: number;
}

/** Creates a chat on the service. */
export const createChat = (chat: NewChat) => httpClient.postData<ServerChat>('/message/context', chat);

/**
 * Ends requests that hang, because the next question waits for them. The client can't just stop waiting, because an old
 * change could then arrive after a newer one.
 */
export const LONGEST_CHANGE_MS = 30_000;

/** The fields of a chat that a request can change. Missing fields stay as they are. */
export interface ChatChanges {
  title?: string;
  chatModel?: string;
  /** Null removes the prompt. */
  promtId?: number | null;
  isPinned?: boolean;
  /** Null moves the chat out of its folder. */
  folderId?: number | null;
}

/** Changes a chat. Id 0 stands for a chat that doesn't exist on the service yet. The service then changes nothing. */
export const changeChat = (chatId: number, changes: ChatChanges) =>
  retryWhenResponseLost(() =>
    httpClient.postData<unknown>(
      '/message/change-context-model',
      { chatId, ...changes, isInternational: appConfig.IS_INTERNATIONAL },
      { signal: AbortSignal.timeout(LONGEST_CHANGE_MS) },
    ),
  );

export const deleteChatsRequest = (chatIds: readonly number[]) =>
  httpClient.deleteData('/message/context', { chatId: chatIds });

/** Returns the first page of the chat list. With an id, the result also contains that chat and its messages. */
export async function getFirstChats(chatId?: number, signal?: AbortSignal): Promise<ServerChat[]> {
  return (await httpClient.getData<{ chats: ServerChat[] }>(`/message/contexts/${chatId}`, { signal })).chats;
}

interface ChatPageRequest {
  offset: number;
  takeCount?: number;
  /**
   * Where the chats were created: 1 is this site, 2 is the browser extension. Without a value, the service returns both
   * kinds.
   */
  from?: 1 | 2;
  folderId?: number;
  category?: string;
}

/** The response to a request for the next chats of a list. */
export interface ChatPage {
  chats: ServerChat[];
  hasMoreChats: boolean;
}

/** Returns the next page of a chat list, after the first `offset` chats. */
export const getChatPage = (request: ChatPageRequest) => httpClient.postData<ChatPage>('/message/contexts', request);
/** Returns the next page of the assistants' chats, after the first `offset` chats. */
export const getAssistantPage = (request: ChatPageRequest) =>
  httpClient.postData<ChatPage>('/message/assistants', request);

/** Returns a chat's subject, which the service finds some seconds after the first message. */
export const getChatCategory = (chatId: number) =>
  httpClient.getData<{ id: number; category: string }>(`/message/context/${chatId}`);

/** Publishes a chat, and returns the token for the link to it. */
export const shareChatRequest = (chatId: number) => httpClient.postData<{ token: string }>(`/message/share/${chatId}`);

export const getFolders = () => httpClient.getData<ServerFolder[]>('/folder');

/** A folder's name, and the model and prompt of its new chats. */
export interface FolderSettings {
  name: string;
  model: string | null;
  /** Null removes the prompt. */
  promtId?: number | null;
}

export const createFolderRequest = (folder: FolderSettings) => httpClient.postData<ServerFolder>('/folder', folder);
export const editFolderRequest = (folderId: number, folder: FolderSettings) =>
  retryWhenResponseLost(() => httpClient.postData<unknown>('/folder/edit', { folderId, ...folder }));
export const deleteFolderRequest = (folderId: number) => httpClient.deleteData('/folder', { folderId });
