// What stands unsent in a composer outlives its page, and its window. A window gets its own back; what a window that is
// gone has left comes to whoever opens the same composer, unless something else has been begun there.

import { attachmentStore, mergeIntoDraft } from '~/attachments/attachments';
import { deleteUnusedPhotos, findPhotos, preloadPhotosOf } from '~/attachments/keptFiles';
import { randomUuid } from '~/foundation/format/randomUuid';
import { isStorageOwnedByPage, reloadPage } from '~/foundation/http/pageOwner';
import { browserTabId, canBrowserTabBeRestored, isBrowserTabClosed } from '~/foundation/shell/browserTabs';
import { draftStore, editDraftKeyOf, shownComposerStore } from '~/messages/composer/composerDraft';
import { isDeletionUnderWay } from '../changes/deletionsUnderWay';
import { chatWithId } from '../chatStore';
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

/** Seldom enough for typing to stay quick. */
const SAVE_AFTER_MS = 1000;

/** By the composer's name, the entries that this page has made its own, as they are written down. */
const entries = new Map<string, string | undefined>();
/** Drafts whose photos are being fetched. Until then their entries stay as they are. */
const coming = new Map<string, Promise<void>>();

let timer: ReturnType<typeof setTimeout> | undefined;
let isOutdated = false;

/** A page that is about to go says when. */
function save({ isLeaving = false } = {}): void {
  clearTimeout(timer);
  timer = undefined;
  if (isOutdated || !isStorageOwnedByPage()) return;
  const stores = [draftStore.getState().texts, attachmentStore.getState(), questionsUnderWayStore.getState()];
  const drafts = new Map<string, KeptDraft>();
  for (const draftKey of new Set([...stores.flatMap(Object.keys), ...draftOptionsByKey.keys()])) {
    const name = keptDraftOf(draftKey) && storedNameOf(draftKey);
    if (name === undefined) continue;
    // Written to before anybody opened it: what waits there must not be overwritten.
    void restoreOwnDraft(draftKey, name);
    drafts.set(name, mergeDrafts(drafts.get(name), keptDraftOf(draftKey)));
  }
  for (const [name, before] of entries) {
    const draft = drafts.get(name);
    const text = draft && JSON.stringify(draft);
    if (coming.has(name) || isDeletionUnderWay(Number(name)) || (text === before && !(draft && isLeaving))) continue;
    entries.set(name, text);
    if (draft) writeEntry({ name, draft });
    else removeEntry({ name });
  }
}

const saveSoon = (): void => {
  timer ??= setTimeout(save, SAVE_AFTER_MS);
};

/** What this window's earlier page has left. */
function restoreOwnDraft(draftKey: string, name: string): Promise<void> | undefined {
  if (entries.has(name)) return coming.get(name);
  const draft = readEntry({ name })?.draft;
  entries.set(name, draft && JSON.stringify(draft));
  if (!draft) return undefined;
  coming.set(name, Promise.resolve());
  const end = applyKeptDraft(draftKey, draft).finally(() => {
    coming.delete(name);
    saveSoon();
  });
  coming.set(name, end);
  return end;
}

/**
 * For a composer that is opened. Resolves when all that was left for it is there. A draft of a window that is gone waits for
 * that; an order of one (`media/keptOrders.ts`) costs money, and is gone on with at once by whichever window is there.
 */
export async function restoreDraft(draftKey: string): Promise<void> {
  const name = storedNameOf(draftKey);
  if (name === undefined || !isStorageOwnedByPage()) return;
  const left = readEntries().filter((entry) => entry.name === name && !canBrowserTabBeRestored(entry.savedAt));
  await restoreOwnDraft(draftKey, name);
  for (const entry of left) {
    if (!(await isBrowserTabClosed(entry.windowId))) continue;
    await preloadPhotosOf(entry.draft);
    // Neither another draft nor what has been begun meanwhile is mixed with it: from here on nothing comes between.
    if (coming.has(name) || !hasRoomForDraft(draftKey)) return coming.get(name);
    // Another window may have been quicker.
    const present = readEntry(entry);
    if (!present) continue;
    writeEntry({ ...present, windowId: browserTabId() });
    removeEntry(entry);
    entries.delete(name);
    await restoreOwnDraft(draftKey, name);
  }
}

/** An edit whose message is gone, be it with its chat, goes on in a composer. */
export async function moveOrphanedEdits(chatId: number, nextKey: string): Promise<void> {
  const present = new Set(chatWithId(chatId)?.messages.map(editDraftKeyOf));
  // One by one: what comes back for one edit may have the entries of the others written anew.
  for (const { name, draft } of readEntries()) {
    if (draft.editedIn !== chatId || (draft.isOffered && !draft.attached) || present.has(name)) continue;
    if (hasRoomForDraft(name)) await restoreDraft(name);
    const pictures = await findPhotos(draft.pictures ?? []);
    // Another window still has it.
    if (hasRoomForDraft(name)) continue;
    await moveDraftToChat(name, nextKey);
    if (pictures) mergeIntoDraft(nextKey, { text: '', attachments: { pictures, document: null } });
  }
}

/** For what can't be shown in its composer yet: whoever opens that finds it, unless something else has been begun there. */
export const storeDraftForLater = (name: string, draft: KeptDraft): void =>
  writeEntry({ windowId: randomUuid(), name, draft });

/** Brings back this window's own draft. What another one has left waits until the composer is opened. */
export function keepOwnDraftWithOptions(draftKey: string, extra: DraftOptionsAccess): void {
  // The tab may be there before the page around it.
  keepDrafts();
  if (!draftOptionsByKey.has(draftKey)) extra.subscribe(() => save());
  draftOptionsByKey.set(draftKey, extra);
  if (isStorageOwnedByPage()) void restoreOwnDraft(draftKey, draftKey);
}

/** For a tab that is opened. Resolves when what was left for it is there. */
export function keepDraftWithOptions(draftKey: string, extra: DraftOptionsAccess): Promise<void> {
  keepOwnDraftWithOptions(draftKey, extra);
  return restoreDraft(draftKey);
}

/** For a page that the browser has kept and brings back: what another one has taken meanwhile is no longer its own. */
function reloadIfOutdated(): void {
  isOutdated = [...entries].some(([name, text]) => JSON.stringify(readEntry({ name })?.draft) !== text);
  if (isOutdated) void reloadPage();
}

let isKeeping = false;

/** For as long as the page lives. */
export function keepDrafts(): void {
  if (isKeeping) return;
  isKeeping = true;
  void deleteUnusedPhotos();
  for (const { draftKey } of shownComposerStore.getState().composers) void restoreDraft(draftKey);
  shownComposerStore.subscribe(({ composers }, before) => {
    for (const composer of composers) if (!before.composers.includes(composer)) void restoreDraft(composer.draftKey);
  });
  draftStore.subscribe(saveSoon);
  // Other windows tidy up what none seems to need, and a question that is under way must not be asked again.
  attachmentStore.subscribe(() => save());
  questionsUnderWayStore.subscribe(() => save());
  window.addEventListener('pagehide', () => save({ isLeaving: true }));
  window.addEventListener('pageshow', ({ persisted }) => persisted && reloadIfOutdated());
}
