// The routes for folders. A folder contains chats, and sets the model and the prompt of new chats in it.
import { Hono } from 'hono';
import { z } from 'zod';
import { requireSession } from '../account/sessions';
import { requireModel } from '../payment/spending';
import { readBody } from '../request';
import type { Account, ServiceEnv, ServiceState } from '../state';
import { findFolder, folderRecord, nextId, requirePrompt, type StoredFolder } from './chatBook';

/**
 * The name is trimmed before its length is checked, so a name of spaces alone is refused.
 */
const folderFields = z.object({
  name: z.string().trim().min(1).max(100),
  model: z.string().nullish(),
  promtId: z.number().nullish(),
});

/** Returns the routes for the folders that contain chats. */
export function folderRoutes(state: ServiceState) {
  const signedIn = requireSession(state);
  const routes = new Hono<ServiceEnv>();

  // Checks the model and the prompt for both creating and editing. An empty model, a prompt id of
  // 0 and missing values all become null, which means that the folder sets none.
  function settingsOf(account: Account, { name, model, promtId }: z.infer<typeof folderFields>) {
    if (model) requireModel(state, account, model);
    requirePrompt(account.chatBook, promtId);
    return { name, model: model || null, promtId: promtId || null } satisfies Omit<StoredFolder, 'id'>;
  }

  routes.get('/folder', signedIn, (c) => {
    const { chatBook } = c.var.account;
    return c.json([...chatBook.folders.values()].map((folder) => folderRecord(chatBook, folder)));
  });

  routes.post('/folder', signedIn, async (c) => {
    // `settingsOf` runs before the folder is added, so a failed check stores nothing.
    const folder = { id: nextId(), ...settingsOf(c.var.account, await readBody(c, folderFields)) };
    c.var.account.chatBook.folders.set(folder.id, folder);
    return c.json(folder);
  });

  routes.post('/folder/edit', signedIn, async (c) => {
    const { folderId, ...fields } = await readBody(c, folderFields.extend({ folderId: z.number() }));
    // An edit replaces all settings: a model that is left out becomes null and doesn't keep its
    // old value. Both calls finish before the folder changes.
    Object.assign(findFolder(c.var.account.chatBook, folderId), settingsOf(c.var.account, fields));
    return c.json({});
  });

  /** Deletes a folder together with its chats. */
  routes.delete('/folder', signedIn, async (c) => {
    const { folderId } = await readBody(c, z.object({ folderId: z.number() }));
    const { chats, folders } = c.var.account.chatBook;
    folders.delete(findFolder(c.var.account.chatBook, folderId).id);
    // A Map allows deleting the current entry during a loop, and the remaining chats are still
    // visited.
    for (const chat of chats.values()) if (chat.folderId === folderId) chats.delete(chat.id);
    return c.json({});
  });

  return routes;
}
