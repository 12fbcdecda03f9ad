// The texts that were typed and not sent yet, one for each chat.
import { create } from 'zustand';
import { isMobileDevice } from '~/foundation/config/platformInfo';
import type { ChatMessage } from '../types';

/** A text that has left the composer. It must not be lost with the page until the service has it. */
export interface SentText {
  /** Of its message. */
  id: string;
  text: string;
  /** How many questions in these words the chat already had. Without it the text has not left for the service yet. */
  alike?: number;
  /** By an earlier page. */
  isLeft?: boolean;
}

interface Drafts {
  texts: Record<string, string>;
  /** Texts that the page itself put there. Until the user changes one, another may take its place. */
  offered: Record<string, string>;
  underWay: Record<string, readonly SentText[]>;
  /** What had been typed in a composer before a message came to be edited there. */
  aside: Record<string, string>;
  /** What a tab asks for together with the words, as JSON can hold it: they are kept and given back as one. */
  extras: Record<string, unknown>;
}

export const draftStore = create<Drafts>(() => ({ texts: {}, offered: {}, underWay: {}, aside: {}, extras: {} }));

interface ShownComposer {
  draftKey: string;
  focus: () => void;
}

/** The composers on screen, the topmost last: a window of its own may lie over the page's. */
let composers: readonly ShownComposer[] = [];

const shown = (): ShownComposer => composers.at(-1) ?? { draftKey: '', focus: () => {} };

/** For callers that don't know whose composer is on screen. Returns how to take it away again. */
export function showComposer(composer: ShownComposer): () => void {
  composers = [...composers, composer];
  return () => {
    composers = composers.filter((other) => other !== composer);
  };
}

export const readDraft = (key: string): string => draftStore.getState().texts[key] ?? '';

export const readExtra = (key: string): unknown => draftStore.getState().extras[key];

export const writeExtra = (key: string, extra: unknown): void =>
  draftStore.setState(({ extras }) => ({ extras: { ...extras, [key]: extra } }));

export function writeDraft(key: string, text: string): void {
  if (readDraft(key) === text) return;
  draftStore.setState(({ texts }) => ({ texts: { ...texts, [key]: text } }));
}

/** The text of a message that is edited in its own place. The service's id outlives the page. */
export const editKeyOf = ({ messageId, id }: Pick<ChatMessage, 'messageId' | 'id'>): string =>
  `edit ${messageId ?? id}`;

export const isEditKey = (key: string): boolean => /^edit \d+$/.test(key);

export const sentTexts = (key: string): readonly SentText[] => draftStore.getState().underWay[key] ?? [];

function replaceSent(key: string, id: string, sent?: SentText): void {
  const others = sentTexts(key).filter((other) => other.id !== id);
  draftStore.setState(({ underWay }) => ({ underWay: { ...underWay, [key]: sent ? [...others, sent] : others } }));
}

/** Returns how to take it back: then all is as it was. */
export function keepSent(key: string, sent: SentText): () => void {
  const before = sentTexts(key).find(({ id }) => id === sent.id);
  replaceSent(key, sent.id, sent);
  return () => replaceSent(key, sent.id, before);
}

/** The service has it, it is back in the composer, or the user doesn't want it any more. */
export const forgetSent = (key: string, id: string): void => replaceSent(key, id);

function offer(key: string, text: string): void {
  writeDraft(key, text);
  draftStore.setState(({ offered }) => ({ offered: { ...offered, [key]: text } }));
}

/** Puts a text back where it can be sent again. What the user has typed since then follows on its own line. */
export function fillComposer(text: string, key = shown().draftKey): void {
  if (!text) return;
  const typed = readDraft(key);
  writeDraft(key, typed ? `${text}\n${typed}` : text);
}

/** For a place that is gone: hands out all that was written there, and nothing is kept of it. */
export function takeDraft(key: string): string {
  const { texts, underWay } = draftStore.getState();
  const words = [...sentTexts(key).map(({ text }) => text), texts[key]].filter(Boolean);
  draftStore.setState({ texts: { ...texts, [key]: '' }, underWay: { ...underWay, [key]: [] } });
  return words.join('\n');
}

/** Takes an offered text away again, unless the user has made it his own. */
export function withdrawOffer(key: string): void {
  if (readDraft(key) === draftStore.getState().offered[key]) writeDraft(key, '');
}

/** Offers a text to begin with, which never takes the place of the user's own. */
export function offerDraft(text: string, key = shown().draftKey): void {
  const present = readDraft(key);
  if (!present || present === draftStore.getState().offered[key]) offer(key, text);
}

/** A prompt that the user pressed is always there afterwards: in place of an untouched one, or above the user's words. */
export function choosePrompt(text: string, key = shown().draftKey): void {
  offerDraft(text, key);
  if (!readDraft(key).startsWith(text)) fillComposer(text, key);
  shown().focus();
}

/** For whoever has written by other means. On a phone the keyboard would cover the answer. */
export function focusComposer(): void {
  if (!isMobileDevice()) shown().focus();
}

/** For a text that is of no more use, such as that of a cancelled edit. */
export const clearComposer = (key = shown().draftKey): void => writeDraft(key, '');
