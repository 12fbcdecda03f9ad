// The texts that were typed and not sent yet, one for each composer that was opened or written to since the page began.
import { create } from 'zustand';
import { isMobileDevice } from '~/foundation/config/platformInfo';
import type { ChatMessage } from '../types';

interface Drafts {
  texts: Record<string, string>;
  /** Texts that the page itself put there. Until the user changes one, another may take its place. */
  offered: Record<string, string>;
}

export const draftStore = create<Drafts>(() => ({ texts: {}, offered: {} }));

interface ShownComposer {
  draftKey: string;
  focus: () => void;
}

/** The composers on screen, the topmost last: a window of its own may lie over the page's. */
export const shownComposerStore = create<{ composers: readonly ShownComposer[] }>(() => ({ composers: [] }));

/** The one with this key, or else the topmost. */
function findComposer(key?: string): ShownComposer {
  const { composers } = shownComposerStore.getState();
  return composers.find(({ draftKey }) => draftKey === key) ?? composers.at(-1) ?? { draftKey: '', focus: () => {} };
}

/** For callers that don't know whose composer is on screen. Returns how to take it away again. */
export function registerComposer(composer: ShownComposer): () => void {
  shownComposerStore.setState(({ composers }) => ({ composers: [...composers, composer] }));
  return () =>
    shownComposerStore.setState(({ composers }) => ({ composers: composers.filter((other) => other !== composer) }));
}

export const readDraft = (key: string): string => draftStore.getState().texts[key] ?? '';

export function writeDraft(key: string, text: string): void {
  if (readDraft(key) === text) return;
  draftStore.setState(({ texts }) => ({ texts: { ...texts, [key]: text } }));
}

/** The text of a message that is edited in its own place. The service's id outlives the page. */
export const editDraftKeyOf = ({ messageId, id }: Pick<ChatMessage, 'messageId' | 'id'>): string =>
  `edit ${messageId ?? id}`;

export const isStorableEditDraftKey = (key: string): boolean => /^edit \d+$/.test(key);

function writeOfferedDraft(key: string, text: string): void {
  writeDraft(key, text);
  draftStore.setState(({ offered }) => ({ offered: { ...offered, [key]: text } }));
}

/** Puts a text back where it can be sent again. What the user has typed since then follows on its own line. */
export function prependToDraft(text: string, key = findComposer().draftKey): void {
  if (!text) return;
  const typed = readDraft(key);
  writeDraft(key, typed ? `${text}\n${typed}` : text);
}

const movedKeys = new Set<string>();

/** The draft has another key now. Its field keeps the text, because React is about to pass that key to it. */
export const hasDraftMoved = (key: string): boolean => movedKeys.has(key) && !readDraft(key);

/** For a composer that gets another key while it is open. */
export function moveDraft(from: string, to: string): void {
  if (from === to) return;
  movedKeys.add(from);
  const text = readDraft(from);
  if (isOfferedDraft(from)) writeOfferedDraft(to, text);
  else writeDraft(to, text);
  writeDraft(from, '');
}

/** The page put it there, and nobody has changed it. */
export const isOfferedDraft = (key: string): boolean => {
  const { texts, offered } = draftStore.getState();
  return Boolean(texts[key]) && texts[key] === offered[key];
};

/** For a text that is sent as it was offered: from then on it is the user's. */
export const markDraftAsUserText = (key: string): void =>
  draftStore.setState(({ offered }) => ({ offered: { ...offered, [key]: '' } }));

/** Takes an offered text away again, unless the user has made it his own. */
export function removeOfferedDraft(key: string): void {
  if (isOfferedDraft(key)) writeDraft(key, '');
}

/** Offers a text to begin with, which never takes the place of the user's own. */
export function offerDraft(text: string, key = findComposer().draftKey): void {
  if (!readDraft(key) || isOfferedDraft(key)) writeOfferedDraft(key, text);
}

/** A prompt that the user pressed is always there afterwards: in place of an untouched one, or above the user's words. */
export function insertPrompt(text: string, key = findComposer().draftKey): void {
  offerDraft(text, key);
  if (!readDraft(key).startsWith(text)) prependToDraft(text, key);
  findComposer().focus();
}

/** For whoever has written by other means. On a phone the keyboard would cover the answer. */
export function focusComposer(key?: string): void {
  if (!isMobileDevice()) findComposer(key).focus();
}

/** For a text that is of no more use, such as that of a cancelled edit. */
export const clearComposer = (key = findComposer().draftKey): void => writeDraft(key, '');
