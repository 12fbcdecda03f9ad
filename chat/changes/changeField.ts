import { storageKeys } from '~/foundation/config/storageKeys';
import { type HttpError, isRefusal, toHttpError } from '~/foundation/http/httpError';
import { sessionStore } from '~/foundation/native/storage';
import type { ChatChanges } from '../chatApi';
import { findChat, updateChat } from '../chatStore';
import type { ChatPlace } from '../types';
import { saveChange } from './saveChange';

type TextField = 'title' | 'model';

/** What the service holds of a field while changes of it are on their way, and the last of them. */
const held = new Map<string, { value: string; isSure: boolean; last?: Promise<void> }>();

/** Stands in the window's storage from a change until its answer, which may get lost or come when the page is gone. */
const nameOf = ({ id, folderId }: ChatPlace, field: TextField): string =>
  `${storageKeys.UNSURE_FIELD_PREFIX}${field}_${id || `new_${folderId}`}`;

const isSure = (name: string): boolean => sessionStore.getItem(name) === null;

/** Shows a new value at once. Unsaved, it gives way to the last saved one, unless another has been chosen since. */
export async function changeField(
  place: ChatPlace,
  field: TextField,
  value: string,
  changes: ChatChanges,
): Promise<void> {
  const name = nameOf(place, field);
  const stored = held.get(name) ?? { value: findChat(place)?.[field] ?? value, isSure: isSure(name) };
  held.set(name, stored);
  sessionStore.setItem(name, 'true');
  updateChat(place, { [field]: value });
  const saving = saveChange(place.id, changes);
  stored.last = saving;
  try {
    await saving;
    stored.value = value;
    stored.isSure = true;
  } catch (failure) {
    if (!isRefusal(toHttpError(failure))) stored.isSure = false;
    updateChat(place, (latest) => (latest[field] === value ? { [field]: stored.value } : {}));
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
export async function settleModel(place: ChatPlace): Promise<HttpError | undefined> {
  const name = nameOf(place, 'model');
  const model = findChat(place)?.model;
  // A new chat tells its model when it is made.
  const isInDoubt = place.id !== 0 && !held.has(name) && !isSure(name);
  try {
    if (model && isInDoubt) await changeField(place, 'model', model, { chatModel: model });
    while (held.has(name)) await held.get(name)?.last;
    return undefined;
  } catch (failure) {
    return toHttpError(failure);
  }
}
