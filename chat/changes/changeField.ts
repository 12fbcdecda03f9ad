import type { ChatChanges } from '../chatApi';
import { findChat, updateChat } from '../chatStore';
import type { ChatPlace } from '../types';
import { saveChange } from './saveChange';

type TextField = 'title' | 'model';

/** What the service holds of a field while changes of it are on their way. */
const held = new Map<string, { value: string; changesUnderWay: number }>();

/** Shows a new value at once. Refused, it gives way to what the service holds, unless another has been chosen since. */
export async function changeField(
  place: ChatPlace,
  field: TextField,
  value: string,
  changes: ChatChanges,
): Promise<void> {
  const name = `${field} ${place.id} ${place.folderId}`;
  const stored = held.get(name) ?? { value: findChat(place)?.[field] ?? value, changesUnderWay: 0 };
  held.set(name, stored);
  stored.changesUnderWay += 1;
  updateChat(place, { [field]: value });
  try {
    await saveChange(place.id, changes);
    stored.value = value;
  } catch (failure) {
    updateChat(place, (latest) => (latest[field] === value ? { [field]: stored.value } : {}));
    throw failure;
  } finally {
    stored.changesUnderWay -= 1;
    if (stored.changesUnderWay === 0) held.delete(name);
  }
}
