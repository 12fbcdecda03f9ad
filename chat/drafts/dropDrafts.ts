import { type Attachments, awaitFiles, returnToComposer, takeAttachments } from '~/attachments/attachments';
import { findAttachments } from '~/attachments/keptAttachments';
import { tidyPhotos } from '~/attachments/keptFiles';
import { readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { questionsUnderWay, underWayStore } from '../questions/questionsUnderWay';
import type { Chat } from '../types';
import { readEntries, removeEntry, writeEntry } from './draftEntries';

/**
 * What stands unsent in chats goes with them, whichever visit has left it. The page may end before the service has
 * answered, so the entries go at once; they are put back when the deletion fails, and then this rejects.
 */
export async function dropDrafts(chats: readonly Chat[], deletion: Promise<unknown>): Promise<void> {
  const ids = chats.map(({ id }) => id);
  const dropped = readEntries().filter(({ name, draft }) => ids.includes(draft.editedIn ?? Number(name)));
  dropped.forEach(removeEntry);
  await deletion.catch((failure) => {
    dropped.forEach(writeEntry);
    throw failure;
  });
  for (const key of [...chats.map(({ key }) => key), ...dropped.map(({ name }) => name)]) takeDraft(key);
  void tidyPhotos(dropped);
}

/** For a chat that is gone, or goes by another key from now on. */
export async function passOnDraft(key: string, nextKey: string): Promise<void> {
  const asked = questionsUnderWay(key).flatMap(({ attached }) => attached ?? []);
  returnToComposer(nextKey, takeDraft(key));
  // Nothing to wait for, as with every chat that is made.
  if (asked.length === 0) return;
  const found = await awaitFiles(nextKey, Promise.all(asked.map(findAttachments)));
  for (const attachments of found.reverse()) if (attachments) returnToComposer(nextKey, { text: '', attachments });
}

/** For a chat that is gone: hands out all that was written there, and nothing is kept of it. */
export function takeDraft(key: string): { text: string; attachments: Attachments } {
  const words = [...questionsUnderWay(key).map(({ text }) => text), readDraft(key)].filter(Boolean);
  writeDraft(key, '');
  // Each change has all drafts written down.
  if (questionsUnderWay(key).length > 0) underWayStore.setState({ [key]: [] });
  return { text: words.join('\n'), attachments: takeAttachments(key) };
}
