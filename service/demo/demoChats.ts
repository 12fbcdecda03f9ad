// Reads the chats of the demo account. Each chat is a file in demoChats/.
import { readdirSync, readFileSync } from 'node:fs';
import { addChat, addMessage, type ChatBook, nextId } from '../chat/chatBook';
import type { AssistantRecord } from '../types';

/**
 * Resolved against this module, not the working directory. The closing slash matters: without it,
 * `new URL(file, FOLDER)` would replace the folder's name instead of adding to it.
 */
const FOLDER = new URL('./demoChats/', import.meta.url);
const HOUR_MS = 60 * 60 * 1000;
const MESSAGE_MS = 90 * 1000;

/** Reads a file with "name: value" lines, and messages that each start with "=== user" or "=== assistant". */
function readConversation(file: string) {
  // The split removes the "=== " marks but leaves the role at the start of each part. Marks count
  // only at the start of a line, so "===" within a sentence stays text.
  const [head = '', ...rest] = readFileSync(new URL(file, FOLDER), 'utf8').split(/^=== /m);
  // Lines without the "name: value" form are skipped, and if a name occurs twice, the last value
  // wins.
  const fields = Object.fromEntries([...head.matchAll(/^(\w+): *(.*)$/gm)].map(([, name, value]) => [name, value]));
  const messages = rest.map((part) => {
    const end = part.indexOf('\n');
    // Any role other than "user" is taken as the assistant.
    const type = part.slice(0, end).trim() === 'user' ? ('user' as const) : ('assistant' as const);
    return { type, text: part.slice(end).trim() };
  });
  return { fields, messages };
}

function createAssistant(chatContextId: number, name: string, model: string, instructions: string): AssistantRecord {
  return {
    id: nextId(),
    chatContextId,
    name,
    instructions,
    model,
    telegramToken: '',
    telegramBotName: null,
    isTelegramBotActive: false,
    isRecognizeActive: false,
    maxRequestCount: 30,
    threadTtlDays: 30,
    startAssistantMessage: '',
    telegramAccessIds: [],
    calendarEmail: null,
    calendarToken: null,
    timezone: 'Europe/Moscow',
    isCalendarActive: false,
    files: [],
  };
}

/**
 * Returns the id of the folder with this name and creates it on first use, so that several files
 * can share one folder.
 */
function folderNamed(book: ChatBook, name: string): number {
  const known = [...book.folders.values()].find((folder) => folder.name === name);
  if (known) return known.id;
  const folder = { id: nextId(), name, model: null, promtId: null };
  book.folders.set(folder.id, folder);
  return folder.id;
}

/** Adds the prepared conversations to the chats of a demo account. */
export function addDemoChats(book: ChatBook): void {
  // Sorted, so that the file names decide the order in which chats are added and ids are handed
  // out.
  for (const file of readdirSync(FOLDER).sort()) {
    const { fields, messages } = readConversation(file);
    const { title = '', model = '', category = 'common', folder, assistant } = fields;
    // Each file with messages needs a numeric `hoursAgo`. Otherwise this is NaN, and `toISOString`
    // below throws a RangeError.
    const startedAt = Date.now() - Number(fields.hoursAgo) * HOUR_MS;
    const chat = addChat(book, {
      title,
      model,
      category,
      createdAt: startedAt,
      folderId: folder ? folderNamed(book, folder) : null,
      from: fields.from === 'extension' ? 2 : 1,
      isPinned: fields.pinned === 'yes',
    });
    // Runs after `addChat`, because the assistant refers to the chat's id. The field's text
    // becomes the instructions, and the chat's title becomes the name.
    if (assistant) chat.assistant = createAssistant(chat.id, title, model, assistant);
    messages.forEach((message, index) => {
      // Spaces the messages 90 seconds apart: the third, with index 2, is dated three minutes
      // after the chat's start.
      addMessage(chat, { ...message, createdAt: new Date(startedAt + index * MESSAGE_MS).toISOString() });
    });
  }
}
