import { storageKeys } from '~/foundation/config/storageKeys';
import { type HttpError, isRefusal, toHttpError } from '~/foundation/http/httpError';
import { sessionStore } from '~/foundation/native/storage';
import type { ChatChanges } from '../chatApi';
import { NEW_CHAT_ID } from '../chatIds';
import { findChat, updateChat } from '../chatStore';
import type { Chat } from '../types';
import { saveChange } from './saveChange';

type TextField = 'title' | 'model';

/** What the service holds of a field while changes of it are on their way, and the last of them. */
const held = new Map<string, { value: string; isSure: boolean; last?: Promise<void> }>();

/** Stands in the window's storage from a change until its answer, which may get lost or come when the page is gone. */
const nameOf = ({ id, key }: Chat, field: TextField): string =>
  `${storageKeys.UNCONFIRMED_FIELD_PREFIX}${field}_${id || key}`;

const isSure = (name: string): boolean => sessionStore.getItem(name) === null;

/** Shows a new value at once. Unsaved, it gives way to the last saved one, unless another has been chosen since. */
export async function changeField(key: string, field: TextField, value: string, changes: ChatChanges): Promise<void> {
  const chat = findChat(key);
  if (!chat) return;
  const name = nameOf(chat, field);
  const stored = held.get(name) ?? { value: chat[field], isSure: isSure(name) };
  held.set(name, stored);
  sessionStore.setItem(name, 'true');
  updateChat(key, { [field]: value });
  const saving = saveChange(key, changes);
  stored.last = saving;
  try {
    await saving;
    stored.value = value;
    stored.isSure = true;
  } catch (failure) {
    if (!isRefusal(toHttpError(failure))) stored.isSure = false;
    // A chat that has got its id meanwhile was made with the new value.
    updateChat(key, ({ id, [field]: latest }) => (id === chat.id && latest === value ? { [field]: stored.value } : {}));
    throw failure;
  } finally {
    if (stored.last === saving) {
      held.delete(name);
      if (stored.isSure) sessionStore.removeItem(name);
    }
  }
}

/**
 * The model that the service holds answers and is paid for, so a question waits until that is the one shown. Never
 * rejects: resolves with the reason why it may be another.
 */
export async function ensureModelSaved(key: string): Promise<HttpError | undefined> {
  const chat = findChat(key);
  if (!chat) return undefined;
  const { id, model } = chat;
  const name = nameOf(chat, 'model');
  // A new chat tells its model when it is made.
  const isInDoubt = id !== NEW_CHAT_ID && !held.has(name) && !isSure(name);
  try {
    if (model && isInDoubt) await changeField(key, 'model', model, { chatModel: model });
    while (held.has(name)) await held.get(name)?.last;
    return undefined;
  } catch (failure) {
    return toHttpError(failure);
  }
}
