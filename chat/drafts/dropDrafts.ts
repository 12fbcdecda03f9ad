import { takeAttachments } from '../attachments/attachments';
import { tidyPhotos } from '../attachments/keptPhotos';
import { keyOfChat } from '../chatKeys';
import { readEntries, removeEntry, writeEntry } from './draftEntries';
import { takeWords } from './questionsUnderWay';

/**
 * What stands unsent in chats goes with them, whichever visit has left it. The page may end before the service has
 * answered, so the entries go at once; they are put back when the deletion fails, and then this rejects.
 */
export async function dropDrafts(chatIds: readonly number[], deletion: Promise<unknown>): Promise<void> {
  const dropped = readEntries().filter(({ name, draft }) => chatIds.includes(draft.editedIn ?? Number(name)));
  dropped.forEach(removeEntry);
  try {
    await deletion;
  } catch (failure) {
    dropped.forEach(writeEntry);
    throw failure;
  }
  for (const key of [...chatIds.map(keyOfChat), ...dropped.map(({ name }) => name)]) {
    takeWords(key);
    takeAttachments(key);
  }
  void tidyPhotos(dropped);
}
