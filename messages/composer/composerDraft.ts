// The drafts of all composers: the texts that aren't sent yet. The user has typed them, or the page has put them there,
// for example after a reload.
import { create } from 'zustand';
import { isMobileDevice } from '~/foundation/config/platformInfo';
import type { ChatMessage } from '../types';

interface Drafts {
  texts: Record<string, string>;
  /**
   * The last text that the page itself has written into each composer. If the user hasn't changed that text, another
   * prefilled text may replace it.
   */
  prefilled: Record<string, string>;
}

/** The unsent texts of all composers, by draft key. */
export const draftStore = create<Drafts>(() => ({ texts: {}, prefilled: {} }));

interface ShownComposer {
  draftKey: string;
  focus: () => void;
}

/** The composers on screen, the topmost last, because a dialog can show a composer above the page's own. */
export const shownComposerStore = create<{ composers: readonly ShownComposer[] }>(() => ({ composers: [] }));

/** Returns the composer with this key, or else the topmost one. */
function findComposer(key?: string): ShownComposer {
  const { composers } = shownComposerStore.getState();
  return composers.find(({ draftKey }) => draftKey === key) ?? composers.at(-1) ?? { draftKey: '', focus: () => {} };
}

/** Registers a composer on screen, for callers that don't know its key. Returns a function that unregisters it. */
export function registerComposer(composer: ShownComposer): () => void {
  shownComposerStore.setState(({ composers }) => ({ composers: [...composers, composer] }));
  return () =>
    shownComposerStore.setState(({ composers }) => ({ composers: composers.filter((other) => other !== composer) }));
}

/** Returns the unsent text of a composer. */
export const readDraft = (key: string): string => draftStore.getState().texts[key] ?? '';

/** Replaces the unsent text of a composer. */
export function writeDraft(key: string, text: string): void {
  if (readDraft(key) === text) return;
  draftStore.setState(({ texts }) => ({ texts: { ...texts, [key]: text } }));
}

/** A text of blanks isn't sent. */
export const hasWords = (text: string): boolean => /\S/.test(text);

/** Returns the draft key of a message that is being edited. Browsers store such keys, so they must stay the same. */
export const editDraftKeyOf = ({ messageId, id }: Pick<ChatMessage, 'messageId' | 'id'>): string =>
  `edit ${messageId ?? id}`;

/** Returns whether the key contains a message id of the service. The client's own ids are of no use after a reload. */
export const isStorableEditDraftKey = (key: string): boolean => /^edit \d+$/.test(key);

function writePrefilledDraft(key: string, text: string): void {
  writeDraft(key, text);
  draftStore.setState(({ prefilled }) => ({ prefilled: { ...prefilled, [key]: text } }));
}

/**
 * Puts a text at the beginning of a composer, for example a question that wasn't sent. The text that is already there
 * follows on a new line.
 */
export function prependToDraft(text: string, key = findComposer().draftKey): void {
  if (!text) return;
  const typed = readDraft(key);
  writeDraft(key, typed ? `${text}\n${typed}` : text);
}

const movedKeys = new Set<string>();

/**
 * Returns whether `moveDraft` has moved the text of this draft to another key. The composer still uses the old key for
 * a moment. In that time, its text field must not be cleared, although the old draft is empty.
 */
export const hasDraftMoved = (key: string): boolean => movedKeys.has(key) && !readDraft(key);

/** Moves the draft of an edited message to its new key, when the message gets its id from the service. */
export function moveDraft(from: string, to: string): void {
  if (from === to) return;
  movedKeys.add(from);
  const text = readDraft(from);
  if (isPrefilledDraft(from)) writePrefilledDraft(to, text);
  else writeDraft(to, text);
  writeDraft(from, '');
}

/** Returns whether the page wrote this text and the user hasn't changed it. */
export const isPrefilledDraft = (key: string): boolean => {
  const { texts, prefilled } = draftStore.getState();
  return Boolean(texts[key]) && texts[key] === prefilled[key];
};

/**
 * Marks the text of a draft as the user's own, so that it returns if the page is closed while the text is being sent. A
 * text that still counts as prefilled would be lost then.
 */
export const markDraftAsUserText = (key: string): void =>
  draftStore.setState(({ prefilled }) => ({ prefilled: { ...prefilled, [key]: '' } }));

/** Removes a prefilled text, unless the user has changed it. */
export function removePrefilledDraft(key: string): void {
  if (isPrefilledDraft(key)) writeDraft(key, '');
}

/** Prefills the composer with a text for the user to begin with. It never replaces the user's own text. */
export function prefillDraft(text: string, key = findComposer().draftKey): void {
  if (!readDraft(key) || isPrefilledDraft(key)) writePrefilledDraft(key, text);
}

/**
 * Puts a prompt that the user has chosen into the composer. It replaces a prefilled text that the user hasn't changed,
 * and stands above the user's own text.
 */
export function insertPrompt(text: string, key = findComposer().draftKey): void {
  prefillDraft(text, key);
  if (!readDraft(key).startsWith(text)) prependToDraft(text, key);
  findComposer().focus();
}

/** Moves the focus to a composer, except on phones, where the keyboard would cover the answer. */
export function focusComposer(key?: string): void {
  if (!isMobileDevice()) findComposer(key).focus();
}

/** Deletes the text of a composer, for example because the text is being sent or has moved to another composer. */
export const clearComposer = (key = findComposer().draftKey): void => writeDraft(key, '');
