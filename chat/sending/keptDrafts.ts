// Unsent words outlive the page. Each page keeps its own in an entry of its own, so that no window writes over another's.
// What a page has left behind, the next one takes over.
import { isNativePlatform } from '~/foundation/config/platformInfo';
import { storageKeys } from '~/foundation/config/storageKeys';
import { randomUuid } from '~/foundation/format/randomUuid';
import { isStorageOwn } from '~/foundation/http/pageOwner';
import { localStore, sessionStore } from '~/foundation/native/storage';
import {
  draftStore,
  editKeyOf,
  fillComposer,
  isEditKey,
  keepSent,
  type SentText,
  writeExtra,
} from '~/messages/composer/composerDraft';
import { FIRST_QUESTION_KEY, idOfKey, keyOfChat } from '../chatKeys';
import { chatStore } from '../chatStore';
import type { Chat } from '../types';

interface KeptDraft {
  text: string;
  sent?: readonly SentText[];
  extra?: unknown;
}

interface KeptPage {
  savedAt: number;
  /** The page has gone. Whichever comes next goes on with its words. */
  isLeft: boolean;
  /** By the chat's id, or by the folder of a new chat. */
  drafts: Record<string, KeptDraft>;
}

/** The browser has room for some five million letters, and takes nothing at all beyond them. */
const MOST_LETTERS = 2_000_000;
const SAVE_AFTER_MS = 1000;
/** A page that ended without a word has said nothing for so long. */
const SILENT_MS = 24 * 60 * 60 * 1000;

const ENTRY_PREFIX = `${storageKeys.CHAT_INPUT_DRAFT} `;
const ownEntry = ENTRY_PREFIX + randomUuid();
/** What this window showed before. */
let earlierEntry: string | null = null;

const newChatName = (folderId: number) => `new ${folderId}`;

/** New chats that have got back what was left there. */
const begun = new Set<string>();
let isKeeping = false;
let timer: ReturnType<typeof setTimeout> | undefined;

function readPage(entry: string): KeptPage | undefined {
  const kept = localStore.readJson(entry) as KeptPage | null;
  return kept?.drafts && typeof kept.drafts === 'object' ? kept : undefined;
}

function writePage(entry: string, page: KeptPage): void {
  if (Object.keys(page.drafts).length === 0) localStore.removeItem(entry);
  else localStore.setItem(entry, JSON.stringify(page));
}

const hasLastingKey = (key: string): boolean => isEditKey(key) || key === FIRST_QUESTION_KEY;

/** The chat in whose message something is typed while the service has no id for it. */
const editedChat = (key: string): Chat | undefined =>
  [...chatStore.getState().chats.values()].find(({ messages }) =>
    messages.some((message) => message.isEditing && editKeyOf(message) === key),
  );

function nameOf(key: string): string | undefined {
  const ownNew = [...chatStore.getState().newChats.values()].find((chat) => chat.key === key);
  if (ownNew) return newChatName(ownNew.folderId);
  return hasLastingKey(key) ? key : (idOfKey(key) ?? editedChat(key)?.id.toString());
}

const isBegun = (folderId: number): boolean => begun.has(newChatName(folderId));

/** Undefined for the new chat of a folder that isn't there, or that has begun already. */
function keyOf(name: string): string | undefined {
  if (hasLastingKey(name)) return name;
  if (idOfKey(name)) return keyOfChat(Number(name));
  const newChats = [...chatStore.getState().newChats.values()];
  return newChats.find(({ folderId }) => newChatName(folderId) === name && !isBegun(folderId))?.key;
}

function ownDrafts(): Record<string, KeptDraft> {
  const { texts, underWay, aside, extras } = draftStore.getState();
  const drafts = new Map<string, KeptDraft>();
  for (const key of new Set([texts, underWay, extras].flatMap(Object.keys))) {
    const name = nameOf(key);
    // The words of an edit may join those of its chat.
    const other = drafts.get(name ?? '');
    const text = [other?.text, aside[key], texts[key]].filter(Boolean).join('\n');
    const sent = [...(other?.sent ?? []), ...(underWay[key] ?? [])];
    const extra = extras[key];
    if (name && (text || sent.length > 0 || extra)) drafts.set(name, { text, sent, extra });
  }
  const lengthOf = ({ text, sent = [] }: KeptDraft) => sent.reduce((sum, { text }) => sum + text.length, text.length);
  let letters = 0;
  const short = [...drafts]
    .sort(([, one], [, other]) => lengthOf(one) - lengthOf(other))
    .filter(([, draft], index) => {
      letters += lengthOf(draft);
      return index === 0 || letters <= MOST_LETTERS;
    });
  return Object.fromEntries(short);
}

function save(isLeft = false): void {
  clearTimeout(timer);
  timer = undefined;
  if (isStorageOwn()) writePage(ownEntry, { savedAt: Date.now(), isLeft, drafts: ownDrafts() });
}

/** Seldom enough for typing to stay quick. */
const saveSoon = (): void => {
  timer ??= setTimeout(save, SAVE_AFTER_MS);
};

/** Of every window. */
export const keptExtras = (name: string): unknown[] =>
  localStore
    .keys()
    .filter((entry) => entry.startsWith(ENTRY_PREFIX))
    .flatMap((entry) => readPage(entry)?.drafts[name]?.extra ?? []);

/** The newest first, after what this window showed itself. */
function leftPages(): [entry: string, page: KeptPage][] {
  const isLeft = (entry: string, { isLeft, savedAt }: KeptPage) =>
    // The phone ends its application without a word, and has a single window.
    isLeft || isNativePlatform() || entry === earlierEntry || Date.now() - savedAt > SILENT_MS;
  return localStore
    .keys()
    .filter((entry) => entry.startsWith(ENTRY_PREFIX) && entry !== ownEntry)
    .flatMap((entry): [string, KeptPage][] => {
      const page = readPage(entry);
      return page && isLeft(entry, page) ? [[entry, page]] : [];
    })
    .sort(
      ([one, { savedAt }], [other, { savedAt: otherSavedAt }]) =>
        Number(other === earlierEntry) - Number(one === earlierEntry) || otherSavedAt - savedAt,
    );
}

function giveBack(key: string, { text, sent = [], extra }: KeptDraft): void {
  if (extra) writeExtra(key, extra);
  fillComposer(text, key);
  // Each goes above the ones before.
  for (const earlier of [...sent].reverse()) {
    // A new chat holds no messages among which it could have arrived.
    if (idOfKey(key)) keepSent(key, { ...earlier, isLeft: true });
    else fillComposer(earlier.text, key);
  }
}

/** Where words are waiting already, others stay for the next page. */
function takeOver(): void {
  if (!isStorageOwn()) return;
  const taken = new Set(Object.keys(ownDrafts()));
  for (const [entry, page] of leftPages()) {
    const drafts = { ...page.drafts };
    for (const [name, draft] of Object.entries(drafts)) {
      const key = taken.has(name) ? undefined : keyOf(name);
      if (key === undefined) continue;
      giveBack(key, draft);
      taken.add(name);
      delete drafts[name];
    }
    writePage(entry, { ...page, drafts });
  }
  for (const folderId of chatStore.getState().newChats.keys()) begun.add(newChatName(folderId));
  // At once: another window must not take them too.
  save();
}

/** All windows once kept their words under one name, and before that a single text. */
function convertEarlierEntry(): void {
  const kept = localStore.readJson(storageKeys.CHAT_INPUT_DRAFT);
  if (!isStorageOwn() || kept === null) return;
  const entries = typeof kept === 'object' ? Object.entries(kept as Record<string, KeptDraft | null>) : [];
  const drafts = entries.flatMap(([name, draft]) =>
    typeof draft?.text === 'string' ? [[name.replace(/^(new \d+) .*/, '$1'), { text: draft.text }]] : [],
  );
  writePage(`${ENTRY_PREFIX}earlier`, { savedAt: 0, isLeft: true, drafts: Object.fromEntries(drafts) });
  localStore.removeItem(storageKeys.CHAT_INPUT_DRAFT);
}

/** Gives back what an earlier page left, and keeps what is typed from now on, for as long as the page lives. */
export function keepDrafts(): void {
  if (isKeeping) return;
  isKeeping = true;
  convertEarlierEntry();
  earlierEntry = sessionStore.getItem(storageKeys.KEPT_DRAFTS);
  sessionStore.setItem(storageKeys.KEPT_DRAFTS, ownEntry);
  takeOver();
  draftStore.subscribe(({ extras }, before) => {
    // Other windows tidy up what none seems to need.
    if (extras !== before.extras) save();
    else saveSoon();
  });
  chatStore.subscribe(({ newChats }, before) => {
    if (newChats === before.newChats) return;
    if ([...newChats.keys()].every(isBegun)) saveSoon();
    else takeOver();
  });
  window.addEventListener('pagehide', () => save(true));
  // The browser may have kept the page, and bring it back.
  window.addEventListener('pageshow', () => save());
}
