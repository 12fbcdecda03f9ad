import { isOffered, readDraft } from '~/messages/composer/composerDraft';
import { awaitFiles, returnToComposer, takeAttachments } from '../attachments/attachments';
import { findAttachments } from '../attachments/keptAttachments';
import { tidyPhotos } from '../attachments/keptFiles';
import { idOfKey } from '../chatKeys';
import type { Chat } from '../types';
import { type DraftEntry, readEntries, removeEntry, writeEntry } from './draftEntries';
import { questionsUnderWay, takeWords } from './questionsUnderWay';

/**
 * What stands unsent in chats goes with them, whichever visit has left it. The page may end before the service has
 * answered, so the entries go at once; they are put back when the deletion fails, and then this rejects.
 */
export async function dropDrafts(chats: readonly Chat[], deletion: Promise<unknown>): Promise<void> {
  const ids = chats.map(({ id }) => id);
  const isDropped = ({ name, draft }: DraftEntry) => ids.includes(draft.editedIn ?? Number(name));
  const dropped = readEntries().filter(isDropped);
  dropped.forEach(removeEntry);
  try {
    await deletion;
  } catch (failure) {
    dropped.forEach(writeEntry);
    throw failure;
  }
  for (const key of [...chats.map(({ key }) => key), ...dropped.map(({ name }) => name)]) {
    takeWords(key);
    takeAttachments(key);
  }
  void tidyPhotos(dropped);
}

/** For a chat that is gone, or goes by another key from now on. The words of its edits go along. */
export async function passOnDraft(key: string, nextKey: string): Promise<void> {
  const asked = questionsUnderWay(key).flatMap(({ attached }) => attached ?? []);
  // As soon as anything changes here, they no longer tell whose edits they are: the chat may be gone already.
  const entries = readEntries();
  returnToComposer(nextKey, { text: takeWords(key), attachments: takeAttachments(key) });
  for (const { name, draft } of entries) {
    const isEditHere = String(draft.editedIn) === idOfKey(key) && readDraft(name) !== '';
    if (isEditHere && !isOffered(name)) void passOnDraft(name, nextKey);
  }
  // Nothing to wait for, as with every chat that is made.
  if (asked.length === 0) return;
  const found = await awaitFiles(nextKey, Promise.all(asked.map(findAttachments)));
  for (const attachments of found.reverse()) if (attachments) returnToComposer(nextKey, { text: '', attachments });
}
