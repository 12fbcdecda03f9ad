// Unsent words outlive the page. The browser keeps an entry for each chat, and a window writes only those that it has
// changed: another window's words stay.
import { isNativePlatform } from '~/foundation/config/platformInfo';
import { storageKeys } from '~/foundation/config/storageKeys';
import { randomUuid } from '~/foundation/format/randomUuid';
import { isStorageOwn } from '~/foundation/http/pageOwner';
import { localStore } from '~/foundation/native/storage';
import { draftStore, fillComposer, isEditKey, writeDraft } from '~/messages/composer/composerDraft';
import type { ChatMessage } from '~/messages/types';
import { FIRST_QUESTION_KEY, idOfKey } from '../chatKeys';
import { chatStore } from '../chatStore';
import type { Chat } from '../types';

interface KeptDraft {
  text: string;
  /** The text's beginning, when it was on its way to the service: that may have got it. */
  underWay: string;
  savedAt: number;
  /** Its window has closed. Whichever comes next goes on with it. */
  isLeft: boolean;
}

const MOST_KEPT = 50;
/** The browser has room for some five million letters, and takes nothing at all beyond them. */
const MOST_LETTERS = 2_000_000;
const SAVE_AFTER_MS = 1000;

/** A new chat has no id to be found by, and each window has its own. */
const page = randomUuid();
const newChatName = (folderId: number, owner = page) => `new ${folderId} ${owner}`;

/** What this window knows to be kept, by the chat's key. */
const saved = new Map<string, { name: string; text: string }>();
/** Folders whose new chat has got back what was left there. */
const begun = new Set<number>();
const lastUnderWay = new Map<string, string>();
let isKeeping = false;
let timer: ReturnType<typeof setTimeout> | undefined;

function isKeptDraft(value: unknown): value is KeptDraft {
  const { text, underWay, savedAt } = (value ?? {}) as Partial<KeptDraft>;
  return typeof text === 'string' && typeof underWay === 'string' && typeof savedAt === 'number';
}

/** Earlier versions kept a single text under the same name. */
function readKept(): Map<string, KeptDraft> {
  const kept = isStorageOwn() && localStore.readJson(storageKeys.CHAT_INPUT_DRAFT);
  const entries = typeof kept === 'object' && kept !== null ? Object.entries(kept) : [];
  return new Map(entries.filter((entry): entry is [string, KeptDraft] => isKeptDraft(entry[1])));
}

function writeKept(kept: ReadonlyMap<string, KeptDraft>): void {
  if (!isStorageOwn()) return;
  let letters = 0;
  const newest = [...kept]
    .sort(([, one], [, other]) => other.savedAt - one.savedAt)
    .filter(([, { text, underWay }], index) => {
      letters += text.length + underWay.length;
      return index === 0 || (index < MOST_KEPT && letters <= MOST_LETTERS);
    });
  if (newest.length === 0) localStore.removeItem(storageKeys.CHAT_INPUT_DRAFT);
  else localStore.setItem(storageKeys.CHAT_INPUT_DRAFT, JSON.stringify(Object.fromEntries(newest)));
}

const hasLastingKey = (key: string): boolean => isEditKey(key) || key === FIRST_QUESTION_KEY;

function nameOf(key: string): string | undefined {
  const ownNew = [...chatStore.getState().newChats.values()].find((chat) => chat.key === key);
  if (ownNew) return newChatName(ownNew.folderId);
  return hasLastingKey(key) ? key : idOfKey(key);
}

/** By name, and empty for what is to go. */
function takeChanges(): Map<string, Pick<KeptDraft, 'text' | 'underWay'>> {
  const { texts, underWay, aside } = draftStore.getState();
  const changes = new Map<string, Pick<KeptDraft, 'text' | 'underWay'>>();
  for (const key of new Set([...Object.keys(texts), ...Object.keys(underWay)])) {
    const name = nameOf(key);
    const text = [underWay[key], aside[key], texts[key]].filter(Boolean).join('\n');
    const before = saved.get(key);
    if (!name || (before ? before.name === name && before.text === text : !text)) continue;
    // A new chat that has got its id leaves its name to the next one.
    if (before && before.name !== name && !changes.has(before.name))
      changes.set(before.name, { text: '', underWay: '' });
    changes.set(name, { text, underWay: underWay[key] ?? '' });
    saved.set(key, { name, text });
  }
  return changes;
}

function save(): void {
  clearTimeout(timer);
  timer = undefined;
  const changes = takeChanges();
  if (changes.size === 0) return;
  const kept = readKept();
  for (const [name, change] of changes) {
    if (change.text) kept.set(name, { ...change, savedAt: Date.now(), isLeft: false });
    else kept.delete(name);
  }
  writeKept(kept);
}

function leave(): void {
  save();
  const kept = readKept();
  const own = [...kept].filter(([name]) => name.endsWith(page));
  if (own.length === 0) return;
  // The newest: a page that loads anew takes its own.
  for (const [name, draft] of own) kept.set(name, { ...draft, savedAt: Date.now(), isLeft: true });
  writeKept(kept);
}

/** Seldom enough for typing to stay quick. */
const saveSoon = (): void => {
  timer ??= setTimeout(save, SAVE_AFTER_MS);
};

function giveBack(key: string, name: string, { text, underWay }: KeptDraft): void {
  saved.set(key, { name, text });
  if (underWay) lastUnderWay.set(key, underWay);
  fillComposer(text, key);
}

function beginNewChats(): void {
  for (const [folderId, { key }] of chatStore.getState().newChats) {
    if (begun.has(folderId)) continue;
    begun.add(folderId);
    // The phone ends its application without a word, and has a single window.
    const left = [...readKept()].filter(
      ([name, { isLeft }]) => (isLeft || isNativePlatform()) && name.startsWith(newChatName(folderId, '')),
    );
    const [newest] = left.sort(([, one], [, other]) => other.savedAt - one.savedAt);
    if (!newest) continue;
    giveBack(key, ...newest);
    // At once: another window must not take it too.
    save();
  }
}

/** Gives back what an earlier page left, and keeps what is typed from now on, for as long as the page lives. */
export function keepDrafts(): void {
  if (isKeeping) return;
  isKeeping = true;
  for (const [name, draft] of readKept()) if (idOfKey(name) || hasLastingKey(name)) giveBack(name, name, draft);
  beginNewChats();
  draftStore.subscribe(saveSoon);
  chatStore.subscribe(({ newChats }, before) => {
    if (newChats === before.newChats) return;
    beginNewChats();
    saveSoon();
  });
  window.addEventListener('pagehide', leave);
}

/**
 * A text that was on its way when its page went may have arrived: then the composer has no use for it. Returns the
 * question that it has become, when that is still without an answer.
 */
export function forgetArrived({ key, messages }: Chat): ChatMessage | undefined {
  const text = lastUnderWay.get(key);
  lastUnderWay.delete(key);
  const question = messages.findLast(({ isAssistant }) => !isAssistant);
  const draft = draftStore.getState().texts[key] ?? '';
  if (!text || !question?.text.startsWith(text.trim()) || !draft.startsWith(text)) return undefined;
  writeDraft(key, draft.slice(text.length).replace(/^\n/, ''));
  return question === messages.at(-1) ? question : undefined;
}
