import { type Attachments, mergeIntoDraft, registerFileLoading, takeAttachments } from '~/attachments/attachments';
import { loadKeptAttachments } from '~/attachments/keptAttachments';
import { deleteUnusedPhotos } from '~/attachments/keptFiles';
import { readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { questionsUnderWay, questionsUnderWayStore } from '../questions/questionsUnderWay';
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
  void deleteUnusedPhotos(dropped);
}

/** For a chat that is gone, or goes by another key from now on. */
export async function moveDraftToChat(draftKey: string, nextKey: string): Promise<void> {
  const asked = questionsUnderWay(draftKey).flatMap(({ attached }) => attached ?? []);
  mergeIntoDraft(nextKey, takeDraft(draftKey));
  // Nothing to wait for, as with every chat that is made.
  if (asked.length === 0) return;
  const found = await registerFileLoading(nextKey, Promise.all(asked.map(loadKeptAttachments)));
  for (const attachments of found.reverse()) if (attachments) mergeIntoDraft(nextKey, { text: '', attachments });
}

/** For a chat that is gone: hands out all that was written there, and nothing is kept of it. */
export function takeDraft(draftKey: string): { text: string; attachments: Attachments } {
  const words = [...questionsUnderWay(draftKey).map(({ text }) => text), readDraft(draftKey)].filter(Boolean);
  writeDraft(draftKey, '');
  // Each change has all drafts written down.
  if (questionsUnderWay(draftKey).length > 0) questionsUnderWayStore.setState({ [draftKey]: [] });
  return { text: words.join('\n'), attachments: takeAttachments(draftKey) };
}
