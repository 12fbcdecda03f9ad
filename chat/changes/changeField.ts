import { storageKeys } from '~/foundation/config/storageKeys';
import { type HttpError, isRefusal, toHttpError } from '~/foundation/http/httpError';
import { sessionStore } from '~/foundation/native/storage';
import type { ChatChanges } from '../chatApi';
import { NEW_CHAT_ID } from '../chatIds';
import { findChat, updateChat } from '../chatStore';
import type { Chat } from '../types';
import { saveChange } from './saveChange';

/** The names of these fields are parts of keys in session storage, so they must stay as they are. */
type TextField = 'title' | 'model';

/**
 * Fields with changes that aren't saved yet, by storage key. `value` is the value on the service, `isSure` tells
 * whether the client knows that value for certain, and `last` is the latest request.
 */
const fieldsBeingSaved = new Map<string, { value: string; isSure: boolean; last?: Promise<void> }>();

/**
 * Returns the key in session storage that marks a field as unconfirmed: the service may have another value than the
 * client shows. The entry is stored when a change is sent, and removed when the client knows the service's value for
 * certain. If the response is lost, or arrives after a reload, the entry stays.
 */
const nameOf = ({ id, key }: Chat, field: TextField): string =>
  `${storageKeys.UNCONFIRMED_FIELD_PREFIX}${field}_${id || key}`;

const isSure = (name: string): boolean => sessionStore.getItem(name) === null;

/**
 * Changes the title or the model of a chat. The page shows `value` at once, and the service gets `changes`: the same
 * value under the service's name for the field. If saving fails, the promise rejects, and the chat shows the last saved
 * value again, unless the user has chosen another value since.
 */
export async function changeField(key: string, field: TextField, value: string, changes: ChatChanges): Promise<void> {
  const chat = findChat(key);
  if (!chat) return;
  const name = nameOf(chat, field);
  const stored = fieldsBeingSaved.get(name) ?? { value: chat[field], isSure: isSure(name) };
  fieldsBeingSaved.set(name, stored);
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
    // The request has failed, so the chat shows the last saved value again. But if the service has created the chat
    // during the request, nothing changes here, because the creation has already set this field.
    updateChat(key, ({ id, [field]: latest }) => (id === chat.id && latest === value ? { [field]: stored.value } : {}));
    throw failure;
  } finally {
    if (stored.last === saving) {
      fieldsBeingSaved.delete(name);
      if (stored.isSure) sessionStore.removeItem(name);
    }
  }
}

/**
 * Makes sure that the service has saved the model that the chat shows, because the service answers with the saved model
 * and charges for it. Never rejects. Resolves with the failure if the saved model may differ from the shown one.
 */
export async function ensureModelSaved(key: string): Promise<HttpError | undefined> {
  const chat = findChat(key);
  if (!chat) return undefined;
  const { id, model } = chat;
  const name = nameOf(chat, 'model');
  // For a new chat, the request that creates the chat contains the model.
  const isInDoubt = id !== NEW_CHAT_ID && !fieldsBeingSaved.has(name) && !isSure(name);
  try {
    if (model && isInDoubt) await changeField(key, 'model', model, { chatModel: model });
    while (fieldsBeingSaved.has(name)) await fieldsBeingSaved.get(name)?.last;
    return undefined;
  } catch (failure) {
    return toHttpError(failure);
  }
}
