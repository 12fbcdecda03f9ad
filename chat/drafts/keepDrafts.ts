// Keeps unsent drafts when the page or the browser tab is closed. A browser tab restores its own drafts. The drafts of
// a closed browser tab are restored where the user next opens the same composer, unless something else has been begun
// there.

import { attachmentStore, mergeIntoDraft } from '~/attachments/attachments';
import { deleteUnusedFiles, findPhotos, preloadPhotosOf } from '~/attachments/keptFiles';
import { canPageEndUnnoticed } from '~/foundation/config/platformInfo';
import { randomUuid } from '~/foundation/format/randomUuid';
import { isStorageOwnedByPage, reloadPage } from '~/foundation/http/pageOwner';
import { browserTabId, canBrowserTabBeRestored, isBrowserTabClosed } from '~/foundation/shell/browserTabs';
import { draftStore, editDraftKeyOf, shownComposerStore } from '~/messages/composer/composerDraft';
import { chatStore, chatWithId } from '../chatStore';
import { isDeletionUnderWay } from '../deletionsUnderWay';
import { pickedModelOf } from '../newChat';
import { questionsUnderWayStore } from '../questions/questionsUnderWay';
import { type KeptDraft, readEntries, readEntry, removeEntry, writeEntry } from './draftEntries';
import { moveDraftToChat } from './dropDrafts';
import {
  applyKeptDraft,
  type DraftOptionsAccess,
  draftOptionsByKey,
  hasRoomForDraft,
  keptDraftOf,
  mergeDrafts,
  storedNameOf,
} from './wholeDraft';

/** Limits how often drafts are stored, so that typing stays fast. */
const SAVE_AFTER_MS = 1000;

/** What this browser tab has last stored for each composer, by the composer's name. */
const entries = new Map<string, string | undefined>();
/**
 * Drafts whose photos are still being loaded. Their stored entries must stay as they are until the photos are loaded.
 */
const draftsBeingRestored = new Map<string, Promise<void>>();

let timer: ReturnType<typeof setTimeout> | undefined;
let isOutdated = false;

/**
 * Stores the drafts that have changed. When the user leaves the page, stores all drafts again, so that their `savedAt`
 * tells when this browser tab was last open.
 */
function save({ isLeaving = false } = {}): void {
  clearTimeout(timer);
  timer = undefined;
  if (isOutdated || !isStorageOwnedByPage()) return;
  const stores = [draftStore.getState().texts, attachmentStore.getState(), questionsUnderWayStore.getState()];
  const drafts = new Map<string, KeptDraft>();
  for (const draftKey of new Set([...stores.flatMap(Object.keys), ...draftOptionsByKey.keys()])) {
    const name = keptDraftOf(draftKey) && storedNameOf(draftKey);
    if (name === undefined) continue;
    // A composer can get a text before the user has opened it. The composer's stored draft must be restored first,
    // because the new text would overwrite it.
    void restoreOwnDraft(draftKey, name);
    drafts.set(name, mergeDrafts(drafts.get(name), keptDraftOf(draftKey)));
  }
  for (const [name, before] of entries) {
    const draft = drafts.get(name);
    const text = draft && JSON.stringify(draft);
    // While a chat is being deleted, its old draft isn't stored again, only what the user has changed since.
    const mustStoreAgain = draft && isLeaving && !isDeletionUnderWay(Number(name));
    if (draftsBeingRestored.has(name) || (text === before && !mustStoreAgain)) continue;
    entries.set(name, text);
    if (draft) writeEntry({ name, draft });
    else removeEntry({ name });
  }
}

const saveSoon = (): void => {
  timer ??= setTimeout(save, SAVE_AFTER_MS);
};

/** Restores the draft that this browser tab stored before the page was reloaded or closed. */
function restoreOwnDraft(draftKey: string, name: string): Promise<void> | undefined {
  if (entries.has(name)) return draftsBeingRestored.get(name);
  const draft = readEntry({ name })?.draft;
  entries.set(name, draft && JSON.stringify(draft));
  if (!draft) return undefined;
  draftsBeingRestored.set(name, Promise.resolve());
  const end = applyKeptDraft(draftKey, draft).finally(() => {
    draftsBeingRestored.delete(name);
    saveSoon();
  });
  draftsBeingRestored.set(name, end);
  return end;
}

/**
 * Restores the stored draft of a composer when the user opens the composer. If this browser tab has none, takes over
 * the draft of a closed browser tab. Resolves when the text and the files are in the composer.
 *
 * Orders for pictures and films (`media/orders/keptOrders.ts`) don't wait for the user. They cost money, so when their
 * browser tab is closed, another open browser tab continues them.
 */
export async function restoreDraft(draftKey: string): Promise<void> {
  const name = storedNameOf(draftKey);
  if (name === undefined || !isStorageOwnedByPage()) return;
  const left = readEntries().filter((entry) => entry.name === name && !canBrowserTabBeRestored(entry.savedAt));
  await restoreOwnDraft(draftKey, name);
  for (const entry of left) {
    if (!(await isBrowserTabClosed(entry.windowId))) continue;
    await preloadPhotosOf(entry.draft);
    // The draft must not be mixed with another one, or with what the user has begun meanwhile. So nothing is awaited
    // between this check and the restoring.
    if (draftsBeingRestored.has(name) || !hasRoomForDraft(draftKey)) return draftsBeingRestored.get(name);
    // Another browser tab may have taken the draft first.
    const present = readEntry(entry);
    if (!present) continue;
    writeEntry({ ...present, windowId: browserTabId() });
    removeEntry(entry);
    entries.delete(name);
    await restoreOwnDraft(draftKey, name);
  }
}

/**
 * Moves the unsent edits of a chat's deleted messages to another composer, so that the user doesn't lose the text. The
 * chat itself may be deleted, too.
 */
export async function moveOrphanedEdits(chatId: number, nextKey: string): Promise<void> {
  const present = new Set(chatWithId(chatId)?.messages.map(editDraftKeyOf));
  // Each draft is restored in the composer of its edit, and then moved to the composer `nextKey`. The next draft has to
  // wait, because two browser tabs may have stored drafts for the same edit, and its composer can't hold both.
  for (const { name, draft } of readEntries()) {
    if (draft.editedIn !== chatId || (draft.isOffered && !draft.attached) || present.has(name)) continue;
    if (hasRoomForDraft(name)) await restoreDraft(name);
    const pictures = await findPhotos(draft.pictures ?? []);
    // If the edit's composer is still empty, nothing was restored: the draft belongs to another open browser tab.
    if (hasRoomForDraft(name)) continue;
    await moveDraftToChat(name, nextKey);
    if (pictures) mergeIntoDraft(nextKey, { text: '', attachments: { pictures, document: null } });
  }
}

/**
 * Stores a draft for a composer that can't show it yet. The draft is restored when that composer is opened, unless
 * something else has been begun there.
 */
export const storeDraftForLater = (name: string, draft: KeptDraft): void =>
  writeEntry({ windowId: randomUuid(), name, draft });

/**
 * Restores the draft that this browser tab has stored for a composer with options, such as the choice of a model.
 * Stores the draft and its options from now on. Unlike `keepDraftWithOptions`, it doesn't restore the drafts of closed
 * browser tabs. They wait until the user opens the composer.
 */
export function keepOwnDraftWithOptions(draftKey: string, extra: DraftOptionsAccess): void {
  // The composer may be ready before the page around it has called `keepDrafts`.
  keepDrafts();
  if (!draftOptionsByKey.has(draftKey)) extra.subscribe(() => save());
  draftOptionsByKey.set(draftKey, extra);
  if (isStorageOwnedByPage()) void restoreOwnDraft(draftKey, draftKey);
}

/**
 * Restores the draft of a composer with options, such as the studio's, when the user opens it: the draft of this browser
 * tab, or if there is none, that of a closed browser tab. Stores the draft and its options from now on. Resolves when
 * the draft is complete.
 */
export function keepDraftWithOptions(draftKey: string, extra: DraftOptionsAccess): Promise<void> {
  keepOwnDraftWithOptions(draftKey, extra);
  return restoreDraft(draftKey);
}

/**
 * Reloads a page that the browser has restored from its back/forward cache, if another page has changed the stored
 * drafts meanwhile.
 */
function reloadIfOutdated(): void {
  isOutdated = [...entries].some(([name, text]) => JSON.stringify(readEntry({ name })?.draft) !== text);
  if (isOutdated) void reloadPage();
}

let isKeeping = false;

/** From now on, restores the drafts of each composer that opens, and stores drafts when they change. */
export function keepDrafts(): void {
  if (isKeeping) return;
  isKeeping = true;
  void deleteUnusedFiles();
  for (const { draftKey } of shownComposerStore.getState().composers) void restoreDraft(draftKey);
  shownComposerStore.subscribe(({ composers }, before) => {
    for (const composer of composers) if (!before.composers.includes(composer)) void restoreDraft(composer.draftKey);
  });
  draftStore.subscribe(saveSoon);
  // The model that the user picks for a new chat belongs to its draft.
  chatStore.subscribe(({ chats, newChats }, before) => {
    const hasOtherModel = (key: string) => pickedModelOf(chats.get(key)) !== pickedModelOf(before.chats.get(key));
    if ([...newChats.values()].some(hasOtherModel)) saveSoon();
  });
  // Changes to attachments are stored at once. Otherwise other browser tabs could delete the photos, because no stored
  // draft refers to them yet.
  attachmentStore.subscribe(() => save());
  // Changes to unanswered questions are stored at once, too. Otherwise, after a crash, a question that was already sent
  // could be in the composer again, and the user could send it twice.
  questionsUnderWayStore.subscribe(() => save());
  window.addEventListener('pagehide', () => save({ isLeaving: true }));
  window.addEventListener('visibilitychange', () => canPageEndUnnoticed() && save({ isLeaving: true }));
  window.addEventListener('pageshow', ({ persisted }) => persisted && reloadIfOutdated());
}
