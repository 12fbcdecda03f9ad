// What stands unsent in a composer outlives its page, and its window. A window gets its own back; what a window that is
// gone has left comes to whoever opens the same composer, unless something else has been begun there.
import { randomUuid } from '~/foundation/format/randomUuid';
import { sleep } from '~/foundation/format/sleep';
import { isStorageOwn } from '~/foundation/http/pageOwner';
import { translate } from '~/foundation/shell/language';
import { isReturning, isWindowOpen, windowId } from '~/foundation/shell/windows';
import { toasts } from '~/foundation/ui/toasts/toasts';
import {
  draftStore,
  editKeyOf,
  fillComposer,
  isEditKey,
  isOffered,
  offerDraft,
  readDraft,
  shownComposers,
  withdrawOffer,
} from '~/messages/composer/composerDraft';
import { attachmentStore, readAttachments, returnAttachments } from '../attachments/attachments';
import { findAttachments, keepAttachments } from '../attachments/keptAttachments';
import { tidyPhotos } from '../attachments/keptPhotos';
import { FIRST_QUESTION_KEY, idOfKey } from '../chatKeys';
import { chatStore } from '../chatStore';
import { type DraftEntry, entriesFor, type KeptDraft, readEntry, removeEntry, writeEntry } from './draftEntries';
import { convertEarlierEntries } from './earlierEntries';
import { keepQuestion, questionsUnderWay, underWayStore } from './questionsUnderWay';

/** What a tab asks for together with the words: they are kept and given back as one. */
export interface DraftExtra {
  /** Nothing when nothing was chosen. */
  read: () => unknown;
  giveBack: (extra: unknown) => Promise<void> | void;
  subscribe: (onChange: () => void) => unknown;
}

/** By the tab's key. */
const extras = new Map<string, DraftExtra>();

/** Seldom enough for typing to stay quick. */
const SAVE_AFTER_MS = 1000;
/** A window that loads its page anew seems to be gone for a moment. */
const LOADING_MS = 3000;

/** The chat in whose message something is typed while the service has no id for it. */
const editedChatId = (key: string): string | undefined =>
  [...chatStore.getState().chats.values()]
    .find(({ messages }) => messages.some((message) => message.isEditing && editKeyOf(message) === key))
    ?.id.toString();

/** By which the next page finds the composer again. */
function nameOf(key: string): string | undefined {
  if (key === FIRST_QUESTION_KEY || isEditKey(key) || extras.has(key)) return key;
  const ownNew = [...chatStore.getState().newChats.values()].find((chat) => chat.key === key);
  return ownNew ? `new ${ownNew.folderId}` : (idOfKey(key) ?? (isOffered(key) ? undefined : editedChatId(key)));
}

/** By the composer's name, the entries that this page has made its own, as they are written down. */
const entries = new Map<string, string | undefined>();
/** Drafts whose photos are being fetched. Until then their entries stay as they are. */
const coming = new Map<string, Promise<void>>();

function read(key: string): KeptDraft | undefined {
  const text = readDraft(key) || undefined;
  const attached = keepAttachments(readAttachments(key));
  const underWay = questionsUnderWay(key).length > 0 ? questionsUnderWay(key) : undefined;
  const extra = extras.get(key)?.read();
  if ([text, attached, underWay, extra].every((part) => part === undefined)) return undefined;
  return { text, isOffered: isOffered(key) || undefined, attached, underWay, extra };
}

/** A text that the page offers gives way. */
function isFree(key: string): boolean {
  const { isOffered, attached, underWay, extra } = read(key) ?? { isOffered: true };
  return Boolean(isOffered) && !attached && !underWay && extra === undefined;
}

/** The words of an edit may join those of its chat. */
const join = (one: KeptDraft = {}, other: KeptDraft = {}): KeptDraft => ({
  ...other,
  ...one,
  text: [one.text, other.text].filter(Boolean).join('\n'),
});

let timer: ReturnType<typeof setTimeout> | undefined;

/** A page that is about to go says when. */
function save({ isLeaving = false } = {}): void {
  clearTimeout(timer);
  timer = undefined;
  if (!isStorageOwn()) return;
  const stores = [draftStore.getState().texts, attachmentStore.getState(), underWayStore.getState()];
  const drafts = new Map<string, KeptDraft>();
  for (const key of new Set([...stores.flatMap(Object.keys), ...extras.keys()])) {
    const name = read(key) && nameOf(key);
    if (name === undefined) continue;
    // Written to before anybody opened it: what waits there must not be overwritten.
    void takeOwn(key, name);
    drafts.set(name, drafts.has(name) ? join(drafts.get(name), read(key)) : (read(key) ?? {}));
  }
  for (const [name, before] of entries) {
    const draft = drafts.get(name);
    const text = draft && JSON.stringify(draft);
    if (coming.has(name) || (text === before && !(draft && isLeaving))) continue;
    entries.set(name, text);
    if (draft) writeEntry({ windowId: windowId(), name, savedAt: Date.now(), draft });
    else removeEntry({ windowId: windowId(), name });
  }
}

const saveSoon = (): void => {
  timer ??= setTimeout(save, SAVE_AFTER_MS);
};

/** A new chat holds no messages among which a question could have arrived: it goes back into the composer. */
function withoutQuestions({ underWay = [], text, attached, ...draft }: KeptDraft): KeptDraft {
  return {
    ...draft,
    text: [...underWay.map((question) => question.text), text].filter(Boolean).join('\n'),
    attached: attached ?? underWay.find((question) => question.attached)?.attached,
  };
}

async function giveBack(key: string, kept: KeptDraft): Promise<void> {
  const { text = '', isOffered, attached, underWay = [], extra } = idOfKey(key) ? kept : withoutQuestions(kept);
  for (const question of underWay) keepQuestion(key, { ...question, isLeft: true });
  if (attached || extra !== undefined) {
    // Together, so that nobody sends the words alone.
    const [found] = await Promise.all([attached && findAttachments(attached), extras.get(key)?.giveBack(extra)]);
    if (found) returnAttachments(key, found);
    else if (attached) toasts.errorToast(translate('common:error_upload_files'));
  }
  if (isOffered) return offerDraft(text, key);
  if (text) withdrawOffer(key);
  fillComposer(text, key);
}

/** What this window's earlier page has left. */
function takeOwn(key: string, name: string): Promise<void> | undefined {
  if (entries.has(name)) return coming.get(name);
  const draft = readEntry({ windowId: windowId(), name })?.draft;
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

const isGone = async ({ windowId, savedAt }: DraftEntry): Promise<boolean> => {
  if (await isWindowOpen(windowId)) return false;
  const rest = savedAt + LOADING_MS - Date.now();
  if (rest <= 0) return true;
  await sleep(rest);
  return !(await isWindowOpen(windowId));
};

/** For a composer that is opened. Resolves when all that was left for it is there. */
export async function bringBack(key: string): Promise<void> {
  const name = nameOf(key);
  if (name === undefined || !isStorageOwn()) return;
  const isForOwnOnly = isReturning();
  await takeOwn(key, name);
  if (isForOwnOnly) return;
  for (const entry of entriesFor(name)) {
    if (!isFree(key)) return;
    if (!(await isGone(entry)) || !isFree(key)) continue;
    // Another window may have been quicker.
    const left = readEntry(entry);
    if (!left) continue;
    writeEntry({ ...left, windowId: windowId() });
    removeEntry(entry);
    entries.delete(name);
    await takeOwn(key, name);
  }
}

/** For what can't be shown in its composer yet: whoever opens that finds it, unless something else has been begun there. */
export const leaveDraft = (name: string, draft: KeptDraft): void =>
  writeEntry({ windowId: randomUuid(), name, savedAt: Date.now() - LOADING_MS, draft });

/** For a tab that is opened. Resolves when what was left for it is there. */
export async function keepExtra(key: string, extra: DraftExtra): Promise<void> {
  if (!extras.has(key)) extra.subscribe(() => save());
  extras.set(key, extra);
  await bringBack(key);
}

let isKeeping = false;

/** For as long as the page lives. */
export function keepDrafts(): void {
  if (isKeeping) return;
  isKeeping = true;
  convertEarlierEntries();
  void tidyPhotos();
  const bringAll = ({ composers }: ReturnType<typeof shownComposers.getState>) => {
    for (const { draftKey } of composers) void bringBack(draftKey);
  };
  bringAll(shownComposers.getState());
  shownComposers.subscribe(({ composers }, before) =>
    bringAll({ composers: composers.filter((composer) => !before.composers.includes(composer)) }),
  );
  draftStore.subscribe(saveSoon);
  // Other windows tidy up what none seems to need, and a question that is under way must not be asked again.
  attachmentStore.subscribe(() => save());
  underWayStore.subscribe(() => save());
  window.addEventListener('pagehide', () => save({ isLeaving: true }));
}
