// The chats, folders, saved prompts and assistants' documents of one account. Each account has its own chat book, so no
// account can find the chats of another one.
import { ServiceFailure } from '../failure';
import type { AssistantRecord, AssistantSource, ChatRecord, FolderRecord, MessageRecord, PromptRecord } from '../types';
import { findCommonPrompt } from './commonPrompts';

/** A chat as the service stores it. `ChatRecord` is the form that the client gets. */
export interface StoredChat {
  id: number;
  title: string;
  model: string;
  folderId: number | null;
  promtId: number | null;
  category: string;
  from: 1 | 2;
  isPinned: boolean;
  pluginType: string | null;
  assistant: AssistantRecord | null;
  messages: MessageRecord[];
  createdAt: number;
  /** The time of the last message. In an empty chat, the time when the chat was created. */
  usedAt: number;
}

/** A folder as the service stores it. `FolderRecord` is the form that the client gets. */
export interface StoredFolder {
  id: number;
  name: string;
  model: string | null;
  promtId: number | null;
}

/** All chats, folders, saved prompts and assistants' documents of one account. */
export interface ChatBook {
  chats: Map<number, StoredChat>;
  folders: Map<number, StoredFolder>;
  prompts: Map<number, PromptRecord>;
  /** All documents and web pages that the user has added for assistants, also those that no assistant uses yet. */
  sources: Map<number, AssistantSource>;
}

export const CHATS_PER_PAGE = 15;
const LONGEST_TITLE = 150;
const CATEGORY_TAKES_MS = 2000;

/** Ids are unique in the whole process, so that an id from another account's chat book never finds anything. */
let lastId = 10_000;

/** Returns a new id for a chat, a message or another entry of a chat book. */
export function nextId(): number {
  lastId += 1;
  return lastId;
}

export function createChatBook(): ChatBook {
  return { chats: new Map(), folders: new Map(), prompts: new Map(), sources: new Map() };
}

export function cutTitle(title: string): string {
  return title.slice(0, LONGEST_TITLE);
}

/** Creates a chat in an account's chat book, and returns it. */
export function addChat(book: ChatBook, fields: Pick<StoredChat, 'title' | 'model'> & Partial<StoredChat>): StoredChat {
  const now = Date.now();
  const chat: StoredChat = {
    id: nextId(),
    folderId: null,
    promtId: null,
    category: 'common',
    from: 1,
    isPinned: false,
    pluginType: null,
    assistant: null,
    messages: [],
    createdAt: now,
    usedAt: now,
    ...fields,
  };
  book.chats.set(chat.id, chat);
  return chat;
}

export function addMessage(
  chat: StoredChat,
  message: Pick<MessageRecord, 'type' | 'text'> & Partial<MessageRecord>,
): MessageRecord {
  const record = { id: nextId(), model: chat.model, createdAt: new Date().toISOString(), ...message };
  chat.messages.push(record);
  chat.usedAt = Date.parse(record.createdAt);
  return record;
}

/** Returns the account's chat with this id. Throws if there is none. */
export function findChat(book: ChatBook, id: number): StoredChat {
  const chat = book.chats.get(id);
  if (!chat) throw new ServiceFailure(404, 'unknown_chat');
  return chat;
}

/** Returns the message with this id from any chat of the account. Throws if there is none. */
export function findMessage(book: ChatBook, id: number): MessageRecord {
  for (const chat of book.chats.values()) {
    const message = chat.messages.find((candidate) => candidate.id === id);
    if (message) return message;
  }
  throw new ServiceFailure(404, 'unknown_message');
}

/** Returns the account's folder with this id. Throws if there is none. */
export function findFolder(book: ChatBook, id: number): StoredFolder {
  const folder = book.folders.get(id);
  if (!folder) throw new ServiceFailure(404, 'unknown_folder');
  return folder;
}

/** Returns the saved prompt that a chat or folder uses, if there is one. */
export function promptOf(book: ChatBook, { promtId }: { promtId: number | null }): PromptRecord | null {
  if (promtId === null) return null;
  return findCommonPrompt(promtId) ?? book.prompts.get(promtId) ?? null;
}

/** Throws if an id is given, and no saved prompt has it. */
export function requirePrompt(book: ChatBook, promtId: number | null | undefined): void {
  if (promtId && !promptOf(book, { promtId })) throw new ServiceFailure(404, 'unknown_prompt');
}

/**
 * Returns a chat's category. In the chat's first two seconds, returns "common", as if the service still had to read the
 * chat's text.
 */
export function categoryOf(chat: StoredChat): string {
  return Date.now() - chat.createdAt < CATEGORY_TAKES_MS ? 'common' : chat.category;
}

/** Returns a chat in the form that the client gets. */
export function chatRecord(book: ChatBook, chat: StoredChat, messages: MessageRecord[] = []): ChatRecord {
  const { id, title, model, folderId, from, isPinned, pluginType, assistant } = chat;
  const promt = promptOf(book, chat);
  return {
    id,
    title,
    model,
    ...(folderId !== null && { folderId }),
    promtId: promt?.id ?? null,
    promt,
    category: categoryOf(chat),
    from,
    isPinned,
    isHideButtons: false,
    pluginType,
    assistant,
    messages,
  };
}

interface ChatQuery {
  folderId?: number | null;
  from?: 1 | 2;
  category?: string;
  isAssistant?: boolean;
}

/**
 * Returns the chats that match the query: first the pinned chats, then the others. In both groups, the chat with the
 * latest message comes first. Without `folderId`, returns only chats that are in no folder.
 */
export function filterAndSortChats(book: ChatBook, { folderId, from, category, isAssistant = false }: ChatQuery) {
  return [...book.chats.values()]
    .filter(
      (chat) =>
        chat.folderId === (folderId || null) &&
        (chat.assistant !== null) === isAssistant &&
        (!from || chat.from === from) &&
        (!category || categoryOf(chat) === category),
    )
    .sort((a, b) => Number(b.isPinned) - Number(a.isPinned) || b.usedAt - a.usedAt || b.id - a.id);
}

/** Returns a folder in the form that the client gets, with the first page of its chats. */
export function folderRecord(book: ChatBook, folder: StoredFolder): FolderRecord {
  const chats = filterAndSortChats(book, { folderId: folder.id }).slice(0, CHATS_PER_PAGE);
  const promt = promptOf(book, folder);
  return { ...folder, promtId: promt?.id ?? null, promt, chats: chats.map((chat) => chatRecord(book, chat)) };
}
