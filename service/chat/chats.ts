// The routes for the chat list, and for creating, changing, sharing and deleting chats.
import { randomBytes } from 'node:crypto';
import { Hono } from 'hono';
import { z } from 'zod';
import { requireSession } from '../account/sessions';
import { ServiceFailure } from '../failure';
import { requireModel } from '../payment/spending';
import { readBody } from '../request';
import type { Account, ServiceEnv, ServiceState } from '../state';
import type { ChatRecord } from '../types';
import { findCategory } from './categories';
import {
  addChat,
  CHATS_PER_PAGE,
  categoryOf,
  chatRecord,
  cutTitle,
  filterAndSortChats,
  findChat,
  findFolder,
  requirePrompt,
  type StoredChat,
} from './chatBook';

/**
 * Optional ids may be missing or null. The route stores null in both cases, and also for an id of
 * 0.
 */
const newChat = z.object({
  title: z.string(),
  chatModel: z.string(),
  pluginType: z.string().nullish(),
  folderId: z.number().nullish(),
  promtId: z.number().nullish(),
});

/**
 * A field that is left out keeps its value. For `folderId` and `promtId`, null is a change of its
 * own: it takes the chat out of its folder or removes its prompt.
 */
const chatChange = z.object({
  chatId: z.number(),
  title: z.string().optional(),
  chatModel: z.string().optional(),
  isPinned: z.boolean().optional(),
  folderId: z.number().nullish(),
  promtId: z.number().nullish(),
});

/**
 * `takeCount` accepts one value only, so a client can't ask for larger pages. It can only move
 * through the list with `offset`.
 */
const chatPage = z.object({
  offset: z.number().int().min(0).default(0),
  takeCount: z.literal(CHATS_PER_PAGE).default(CHATS_PER_PAGE),
  from: z.union([z.literal(1), z.literal(2)]).optional(),
  folderId: z.number().nullish(),
  category: z.string().optional(),
});

/** Returns the routes that list, create, change, share and delete chats. */
export function chatRoutes(state: ServiceState) {
  const signedIn = requireSession(state);
  // The keys are share tokens, not accounts, so a shared chat can be read without a session. The
  // copies live in memory as long as these routes do.
  const shared = new Map<string, ChatRecord>();
  const routes = new Hono<ServiceEnv>();

  function listPage(
    { chatBook }: Account,
    { offset, takeCount, ...choice }: z.infer<typeof chatPage>,
    isAssistant = false,
  ) {
    // The choice is applied before the page is cut, so `offset` counts matching chats only. With
    // 19 matches and pages of 15, offset 0 gives 15 chats and `hasMoreChats` (19 > 15), and offset
    // 15 gives the last 4 (19 > 30 is false).
    const chats = filterAndSortChats(chatBook, { ...choice, isAssistant });
    const page = chats.slice(offset, offset + takeCount);
    return {
      chats: page.map((chat) => chatRecord(chatBook, chat)),
      hasMoreChats: chats.length > offset + takeCount,
    };
  }

  routes.post('/message/contexts', signedIn, async (c) => c.json(listPage(c.var.account, await readBody(c, chatPage))));

  routes.post('/message/assistants', signedIn, async (c) =>
    c.json(listPage(c.var.account, await readBody(c, chatPage), true)),
  );

  /** Returns the first page of the list, and the chat that the address names, even if this chat is in a folder. */
  routes.get('/message/contexts/:chatId', signedIn, (c) => {
    const { chatBook } = c.var.account;
    // An address such as "undefined" becomes NaN, which finds no chat. The plain lookup then
    // leaves the list as it is, where a refusal would keep the client from its first page.
    const named = chatBook.chats.get(Number(c.req.param('chatId')));
    const chats = filterAndSortChats(chatBook, {}).slice(0, CHATS_PER_PAGE);
    // The named chat comes on top of the page, so the answer can hold one chat more than
    // `CHATS_PER_PAGE`. Only this chat carries its messages.
    if (named && !chats.includes(named)) chats.push(named);
    return c.json({ chats: chats.map((chat) => chatRecord(chatBook, chat, chat === named ? chat.messages : [])) });
  });

  routes.get('/message/context/:chatId', signedIn, (c) => {
    const chat = findChat(c.var.account.chatBook, Number(c.req.param('chatId')));
    return c.json({ id: chat.id, category: categoryOf(chat) });
  });

  routes.post('/message/context', signedIn, async (c) => {
    const { title, chatModel, pluginType, folderId, promtId } = await readBody(c, newChat);
    const { chatBook } = c.var.account;
    // The checks run before `addChat`, so a question of model, prompt or folder that ends in a
    // refusal leaves no half-made chat behind.
    requireModel(state, c.var.account, chatModel);
    requirePrompt(chatBook, promtId);
    const chat = addChat(chatBook, {
      title: cutTitle(title),
      model: chatModel,
      pluginType: pluginType ?? null,
      folderId: folderId ? findFolder(chatBook, folderId).id : null,
      promtId: promtId || null,
      category: findCategory(title),
    });
    return c.json(chatRecord(chatBook, chat));
  });

  routes.post('/message/change-context-model', signedIn, async (c) => {
    const { chatId, title, chatModel, isPinned, folderId, promtId } = await readBody(c, chatChange);
    // Id 0 stands for a chat that the service hasn't created yet, so there is nothing to change.
    if (chatId === 0) return c.json({});
    const { chatBook } = c.var.account;
    const chat = findChat(chatBook, chatId);
    if (chatModel !== undefined) requireModel(state, c.var.account, chatModel);
    requirePrompt(chatBook, promtId);
    // Spreading `false` adds nothing, so only the fields that were sent become keys. A body with
    // `folderId: null` and no title gives just `{ folderId: null }`. The folder is looked up here,
    // before `Object.assign`, so a failed lookup changes no field.
    const changes: Partial<StoredChat> = {
      ...(title !== undefined && { title: cutTitle(title) }),
      ...(chatModel !== undefined && { model: chatModel }),
      ...(isPinned !== undefined && { isPinned }),
      ...(folderId !== undefined && { folderId: folderId ? findFolder(chatBook, folderId).id : null }),
      ...(promtId !== undefined && { promtId: promtId || null }),
    };
    Object.assign(chat, changes);
    return c.json({});
  });

  routes.delete('/message/context', signedIn, async (c) => {
    const { chatId } = await readBody(c, z.object({ chatId: z.array(z.number()) }));
    const { chats } = c.var.account.chatBook;
    // If some of the chats are already deleted, the others are still deleted.
    const own = chatId.filter((id) => chats.has(id));
    // An empty list succeeds and deletes nothing. Ids 1 and 2 with only 2 left delete 2, and the
    // request fails only if none of the ids is found.
    if (own.length === 0 && chatId.length > 0) throw new ServiceFailure(404, 'unknown_chat');
    for (const id of own) chats.delete(id);
    return c.json({});
  });

  routes.post('/message/share/:chatId', signedIn, (c) => {
    const { chatBook } = c.var.account;
    const chat = findChat(chatBook, Number(c.req.param('chatId')));
    const token = randomBytes(16).toString('base64url');
    // A copy of the chat's current state, without its owner's private data.
    const { folderId, ...record } = chatRecord(chatBook, chat, [...chat.messages]);
    // These nulls must follow the spread, or the record's own values would replace them.
    // `folderId` is already left out above.
    shared.set(token, { ...record, promtId: null, promt: null, assistant: null });
    return c.json({ token });
  });

  routes.get('/message-share/:token', (c) => {
    const chat = shared.get(c.req.param('token'));
    if (!chat) throw new ServiceFailure(404, 'unknown_chat');
    return c.json(chat);
  });

  return routes;
}
