// What stands unsent in a composer outlives its page, and its window. A window gets its own back; what a window that is
// gone has left comes to whoever opens the same composer, unless something else has been begun there.

import { attachmentStore, returnToComposer } from '~/attachments/attachments';
import { fetchPhotosOf, findPhotos, tidyPhotos } from '~/attachments/keptFiles';
import { randomUuid } from '~/foundation/format/randomUuid';
import { isStorageOwn, loadAnew } from '~/foundation/http/pageOwner';
import { isWindowGone, mayComeBack, windowId } from '~/foundation/shell/windows';
import { draftStore, editKeyOf, shownComposers } from '~/messages/composer/composerDraft';
import { isDeletionUnderWay } from '../changes/deletionsUnderWay';
import { chatWithId } from '../chatStore';
import { underWayStore } from '../questions/questionsUnderWay';
import { type KeptDraft, readEntries, readEntry, removeEntry, writeEntry } from './draftEntries';
import { passOnDraft } from './dropDrafts';
import { type DraftExtra, draftExtras, giveBack, hasRoomForDraft, join, keptDraftOf, nameOf } from './wholeDraft';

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
  if (isOutdated || !isStorageOwn()) return;
  const stores = [draftStore.getState().texts, attachmentStore.getState(), underWayStore.getState()];
  const drafts = new Map<string, KeptDraft>();
  for (const key of new Set([...stores.flatMap(Object.keys), ...draftExtras.keys()])) {
    const name = keptDraftOf(key) && nameOf(key);
    if (name === undefined) continue;
    // Written to before anybody opened it: what waits there must not be overwritten.
    void takeOwn(key, name);
    drafts.set(name, join(drafts.get(name), keptDraftOf(key)));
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
function takeOwn(key: string, name: string): Promise<void> | undefined {
  if (entries.has(name)) return coming.get(name);
  const draft = readEntry({ name })?.draft;
  entries.set(name, draft && JSON.stringify(draft));
  if (!draft) return undefined;
  coming.set(name, Promise.resolve());
  const end = giveBack(key, draft).finally(() => {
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
export async function bringBack(key: string): Promise<void> {
  const name = nameOf(key);
  if (name === undefined || !isStorageOwn()) return;
  const left = readEntries().filter((entry) => entry.name === name && !mayComeBack(entry.savedAt));
  await takeOwn(key, name);
  for (const entry of left) {
    if (!(await isWindowGone(entry.windowId))) continue;
    await fetchPhotosOf(entry.draft);
    // Neither another draft nor what has been begun meanwhile is mixed with it: from here on nothing comes between.
    if (coming.has(name) || !hasRoomForDraft(key)) return coming.get(name);
    // Another window may have been quicker.
    const present = readEntry(entry);
    if (!present) continue;
    writeEntry({ ...present, windowId: windowId() });
    removeEntry(entry);
    entries.delete(name);
    await takeOwn(key, name);
  }
}

/** An edit whose message is gone, be it with its chat, goes on in a composer. */
export async function passOnEdits(chatId: number, nextKey: string): Promise<void> {
  const present = new Set(chatWithId(chatId)?.messages.map(editKeyOf));
  // One by one: what comes back for one edit may have the entries of the others written anew.
  for (const { name, draft } of readEntries()) {
    if (draft.editedIn !== chatId || (draft.isOffered && !draft.attached) || present.has(name)) continue;
    if (hasRoomForDraft(name)) await bringBack(name);
    const pictures = await findPhotos(draft.pictures ?? []);
    // Another window still has it.
    if (hasRoomForDraft(name)) continue;
    await passOnDraft(name, nextKey);
    if (pictures) returnToComposer(nextKey, { text: '', attachments: { pictures, document: null } });
  }
}

/** For what can't be shown in its composer yet: whoever opens that finds it, unless something else has been begun there. */
export const leaveDraft = (name: string, draft: KeptDraft): void => writeEntry({ windowId: randomUuid(), name, draft });

/** Brings back this window's own draft. What another one has left waits until the composer is opened. */
export function keepOwnExtra(key: string, extra: DraftExtra): void {
  // The tab may be there before the page around it.
  keepDrafts();
  if (!draftExtras.has(key)) extra.subscribe(() => save());
  draftExtras.set(key, extra);
  if (isStorageOwn()) void takeOwn(key, key);
}

/** For a tab that is opened. Resolves when what was left for it is there. */
export function keepExtra(key: string, extra: DraftExtra): Promise<void> {
  keepOwnExtra(key, extra);
  return bringBack(key);
}

/** For a page that the browser has kept and brings back: what another one has taken meanwhile is no longer its own. */
function catchUp(): void {
  isOutdated = [...entries].some(([name, text]) => JSON.stringify(readEntry({ name })?.draft) !== text);
  if (isOutdated) void loadAnew();
}

let isKeeping = false;

/** For as long as the page lives. */
export function keepDrafts(): void {
  if (isKeeping) return;
  isKeeping = true;
  void tidyPhotos();
  for (const { draftKey } of shownComposers.getState().composers) void bringBack(draftKey);
  shownComposers.subscribe(({ composers }, before) => {
    for (const composer of composers) if (!before.composers.includes(composer)) void bringBack(composer.draftKey);
  });
  draftStore.subscribe(saveSoon);
  // Other windows tidy up what none seems to need, and a question that is under way must not be asked again.
  attachmentStore.subscribe(() => save());
  underWayStore.subscribe(() => save());
  window.addEventListener('pagehide', () => save({ isLeaving: true }));
  window.addEventListener('pageshow', ({ persisted }) => persisted && catchUp());
}
