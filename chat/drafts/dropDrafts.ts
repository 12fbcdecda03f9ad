import {
  type Attachments,
  mergeIntoDraft,
  readAttachments,
  registerFileLoading,
  takeAttachments,
} from '~/attachments/attachments';
import { loadKeptAttachments, toKeptAttachments } from '~/attachments/keptAttachments';
import { deleteUnusedFiles } from '~/attachments/keptFiles';
import { isStorageOwnedByPage } from '~/foundation/http/pageOwner';
import { readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { questionsUnderWay, questionsUnderWayStore } from '../questions/questionsUnderWay';
import type { Chat } from '../types';
import { readEntries, readEntry, removeEntry, writeEntry } from './draftEntries';

/** Returns the text of a chat's draft and the ids of its files, so that two states of the draft can be compared. */
const describeDraft = ({ key }: Chat): string =>
  JSON.stringify([readDraft(key), toKeptAttachments(readAttachments(key))]);

/**
 * Deletes all drafts of chats that are being deleted, also those that were written before the page was last loaded. The
 * stored entries are removed immediately, because the user may close the page before the service responds. If the
 * deletion of the chats fails, the entries are restored, and this function rejects. Otherwise, drafts that the user has
 * changed during the deletion move to the composer with the key from `getNextKey`, because one of the chats may still
 * have been open.
 */
export async function dropDrafts(
  chats: readonly Chat[],
  deletion: Promise<unknown>,
  getNextKey: () => string,
): Promise<void> {
  const ids = chats.map(({ id }) => id);
  const earlierDrafts = chats.map(describeDraft);
  const dropped = readEntries().filter(({ name, draft }) => ids.includes(draft.editedIn ?? Number(name)));
  dropped.forEach(removeEntry);
  await deletion.catch((failure) => {
    // Meanwhile, another browser tab may have stored a newer text, or the user may have signed out.
    if (isStorageOwnedByPage()) dropped.filter((entry) => !readEntry(entry)).forEach(writeEntry);
    throw failure;
  });
  // Unlike `takeDraft`, this leaves out the questions that were sent, because the user has deleted them with their chat.
  for (const { key } of chats.filter((chat, index) => describeDraft(chat) !== earlierDrafts[index]))
    mergeIntoDraft(getNextKey(), { text: readDraft(key), attachments: takeAttachments(key) });
  for (const key of [...chats.map(({ key }) => key), ...dropped.map(({ name }) => name)]) takeDraft(key);
  void deleteUnusedFiles(dropped);
}

/**
 * Moves a draft into the composer of the chat `nextKey`, so that the user doesn't lose it. Used, for example, if
 * another device has deleted the draft's own chat.
 */
export async function moveDraftToChat(draftKey: string, nextKey: string): Promise<void> {
  const asked = questionsUnderWay(draftKey).flatMap(({ attached }) => attached ?? []);
  mergeIntoDraft(nextKey, takeDraft(draftKey));
  // `takeDraft` also returns the text of questions that were sent, because the service may not have stored them. Their
  // files aren't attached to the draft, so they are loaded separately.
  if (asked.length === 0) return;
  const found = await registerFileLoading(nextKey, Promise.all(asked.map(loadKeptAttachments)));
  for (const attachments of found.reverse()) if (attachments) mergeIntoDraft(nextKey, { text: '', attachments });
}

/**
 * Empties the composer of a chat or of an edited message, and returns its text and files. The text also contains the
 * questions that the user has sent, but that the service may not have stored yet.
 */
export function takeDraft(draftKey: string): { text: string; attachments: Attachments } {
  // The questions are included, because their chat may have been deleted before the service stored them.
  const words = [...questionsUnderWay(draftKey).map(({ text }) => text), readDraft(draftKey)].filter(Boolean);
  writeDraft(draftKey, '');
  // Each change of this store makes `keepDrafts` save all drafts immediately, so needless changes are avoided.
  if (questionsUnderWay(draftKey).length > 0) questionsUnderWayStore.setState({ [draftKey]: [] });
  return { text: words.join('\n'), attachments: takeAttachments(draftKey) };
}
