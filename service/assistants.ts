// Assistants, as far as their chats go: clearing one gives its assistant a new, empty chat.
import { Hono } from 'hono';
import { z } from 'zod';
import { addChat } from './chatBook';
import { ServiceFailure } from './failure';
import { readBody } from './request';
import { requireSession } from './sessions';
import type { ServiceEnv, ServiceState } from './state';

export function assistantRoutes(state: ServiceState) {
  return new Hono<ServiceEnv>().post('/assistant/reset', requireSession(state), async (c) => {
    const { assistantId } = await readBody(c, z.object({ assistantId: z.number() }));
    const { chatBook } = c.var.account;
    const old = [...chatBook.chats.values()].find(({ assistant }) => assistant?.id === assistantId);
    if (!old?.assistant) throw new ServiceFailure(404, 'unknown_assistant');
    // Only these three fields pass to the new chat. The messages stay behind with the old one.
    const { title, model, isPinned } = old;
    const chat = addChat(chatBook, { title, model, isPinned });
    // The assistant keeps its id and settings, and only its link to the chat changes. While the
    // old chat is in the map, the search above can still find the assistant there, so it is
    // deleted next.
    chat.assistant = { ...old.assistant, chatContextId: chat.id };
    chatBook.chats.delete(old.id);
    return c.json({ chatContextId: chat.id });
  });
}
