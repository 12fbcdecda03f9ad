// The routes for assistants: their settings, and the documents and web pages that they use.
import { Hono } from 'hono';
import { z } from 'zod';
import { requireSession } from '../account/sessions';
import { ServiceFailure } from '../failure';
import { readDocument, storeDocument } from '../media/files';
import { readBody, readForm } from '../request';
import type { Account, ServiceEnv, ServiceState } from '../state';
import type { AssistantRecord, AssistantSource } from '../types';
import { addChat, nextId, type StoredChat } from './chatBook';

const MOST_SOURCES = 20;
/**
 * The whole token must match: 8 to 10 digits, a colon, and 35 letters, digits, underscores or
 * hyphens. `settingsOf` uses the captured digits for the bot's name.
 */
const BOT_TOKEN = /^(\d{8,10}):[\w-]{35}$/;

/**
 * Name and instructions are trimmed before their length is checked, so spaces alone are refused. A
 * blank bot token is allowed and means that there is no bot.
 */
const settings = z.object({
  name: z.string().trim().min(1, 'assistant_fields').max(100, 'assistant_fields'),
  instructions: z.string().trim().min(1, 'assistant_fields'),
  model: z.enum(['gpt-4o', 'gpt-4o-mini', 'gpt-4.1', 'gpt-4.1-mini'], 'unknown_model'),
  telegramToken: z.string().refine((token) => !token.trim() || BOT_TOKEN.test(token), 'bot_token'),
  maxRequestCount: z.number().positive(),
  threadTtlDays: z.number().min(1).max(30),
  isTelegramBotActive: z.boolean(),
  isRecognizeActive: z.boolean(),
  startAssistantMessage: z.string().max(4000),
  files: z.array(z.number()).max(MOST_SOURCES),
  telegramAccessIds: z.array(z.string()),
  calendarEmail: z.string().max(200).nullable(),
  calendarToken: z.string().max(200).nullable(),
  timezone: z.string(),
  isCalendarActive: z.boolean(),
});

const webAddress = z.url({ protocol: /^https?$/, hostname: /\./, error: 'bad_address' });

interface OwnAssistant {
  chat: StoredChat;
  assistant: AssistantRecord;
}

/**
 * Assistants have no map of their own. Each one is stored in its chat, so finding it means
 * searching the account's chats. The chat is returned too, because updating and resetting change
 * both.
 */
function findAssistant({ chatBook }: Account, assistantId: number): OwnAssistant {
  for (const chat of chatBook.chats.values()) {
    const { assistant } = chat;
    if (assistant?.id === assistantId) return { chat, assistant };
  }
  throw new ServiceFailure(404, 'unknown_assistant');
}

function findSource({ chatBook }: Account, id: number): AssistantSource {
  const source = chatBook.sources.get(id);
  if (!source) throw new ServiceFailure(404, 'unknown_source');
  return source;
}

/**
 * Turns checked settings into the stored form: ids of files become their entries, and a token that
 * starts with `12345678:` gives the name `assistant_12345678_bot`. Throws if the account doesn't
 * have one of the files. Callers run it before they change anything, so a refused request leaves
 * no half-made chat or assistant.
 */
function settingsOf(account: Account, { files, ...fields }: z.infer<typeof settings>) {
  const botNumber = BOT_TOKEN.exec(fields.telegramToken)?.[1];
  return {
    ...fields,
    telegramBotName: botNumber ? `assistant_${botNumber}_bot` : null,
    files: files.map((id) => findSource(account, id)),
  };
}

/** Returns the routes that create and change assistants, and give them documents and web pages. */
export function assistantRoutes(state: ServiceState) {
  const signedIn = requireSession(state);
  const routes = new Hono<ServiceEnv>();

  function keepSource(account: Account, source: Omit<AssistantSource, 'id'>): AssistantSource {
    const record = { id: nextId(), ...source };
    account.chatBook.sources.set(record.id, record);
    return record;
  }

  routes.post('/assistant/file', signedIn, async (c) => {
    const document = await readDocument((await readForm(c)).get('file'));
    const fileUrl = `/api/documents/${storeDocument(state, document)}`;
    return c.json(keepSource(c.var.account, { name: document.name, fileUrl }));
  });

  /** Stores the URL of a web page for the user's assistants. If the URL is already stored, returns the stored entry. */
  routes.post('/assistant/url', signedIn, async (c) => {
    const { url } = await readBody(c, z.object({ url: webAddress }));
    const { account } = c.var;
    // Compares the exact text, so the same address with an added slash at the end counts as
    // another page.
    const known = [...account.chatBook.sources.values()].find((source) => source.url === url);
    return c.json(known ?? keepSource(account, { name: url, url, fileUrl: url }));
  });

  routes.delete('/assistant/file', signedIn, async (c) => {
    const { fileId } = await readBody(c, z.object({ fileId: z.number() }));
    const { chats, sources } = c.var.account.chatBook;
    // An unknown id throws here, before any assistant is changed.
    sources.delete(findSource(c.var.account, fileId).id);
    // Assistants hold their own lists of entries, so removing the entry from `sources` alone would
    // leave the document in use.
    for (const { assistant } of chats.values()) {
      if (assistant) assistant.files = assistant.files.filter(({ id }) => id !== fileId);
    }
    return c.json({});
  });

  routes.post('/assistant/init', signedIn, async (c) => {
    const fields = settingsOf(c.var.account, await readBody(c, settings));
    // The chat comes first, because the assistant's `chatContextId` needs its id.
    const chat = addChat(c.var.account.chatBook, { title: fields.name, model: fields.model });
    chat.assistant = { id: nextId(), chatContextId: chat.id, ...fields };
    return c.json(chat.assistant);
  });

  routes.post('/assistant/update', signedIn, async (c) => {
    // The id is split off, so that `fields` has only settings.
    const { assistantId, ...fields } = await readBody(c, settings.extend({ assistantId: z.number() }));
    const { chat, assistant } = findAssistant(c.var.account, assistantId);
    // Changes the stored object in place. Its `id` and `chatContextId` survive, because the
    // settings contain neither. The list of files is replaced, not merged.
    Object.assign(assistant, settingsOf(c.var.account, fields));
    // The chat has its own copies of the name and model, which would otherwise keep their old
    // values.
    Object.assign(chat, { title: assistant.name, model: assistant.model });
    return c.json(assistant);
  });

  /** Clears an assistant's conversation. The assistant gets a new, empty chat. */
  routes.post('/assistant/reset', signedIn, async (c) => {
    const { assistantId } = await readBody(c, z.object({ assistantId: z.number() }));
    const { chatBook } = c.var.account;
    const { chat: old, assistant } = findAssistant(c.var.account, assistantId);
    const { title, model, isPinned } = old;
    const chat = addChat(chatBook, { title, model, isPinned });
    chat.assistant = { ...assistant, chatContextId: chat.id };
    // Both chats now hold an assistant with the same id. `findAssistant` returns the first match,
    // and a map keeps the order of insertion, so without this line it would still find the old
    // chat.
    chatBook.chats.delete(old.id);
    return c.json({ chatContextId: chat.id });
  });

  return routes;
}
