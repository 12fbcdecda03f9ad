// The free chat ends with its page. What its visitor was about to ask doesn't: it waits in this window for the next visit, or
// for the chat of whoever has signed up meanwhile, here or at another site.
import { storageKeys } from '~/foundation/config/storageKeys';
import { isBrowserTabOfSignedOutUser, releaseBrowserTab } from '~/foundation/http/pageOwner';
import { sessionStore } from '~/foundation/native/storage';
import { openBroadcastChannel } from '~/foundation/shell/browserTabs';
import { draftStore, readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { freeChatStore } from './freeChatStore';

export const FREE_CHAT_DRAFT = 'free-chat';
export const FREE_IMAGES_DRAFT = 'free-images';
export const FREE_VIDEO_DRAFT = 'free-video';

const COMPOSERS = [FREE_CHAT_DRAFT, FREE_IMAGES_DRAFT, FREE_VIDEO_DRAFT];

const storageKeyOf = (draftKey: string) =>
  draftKey === FREE_CHAT_DRAFT ? storageKeys.FREE_CHAT_WORDS : `${storageKeys.FREE_CHAT_WORDS} ${draftKey}`;

/** The window that opens for signing up begins with the same words. Once it has used them, they are used up here. */
const openTakenDraftChannel = () => openBroadcastChannel('visitor words');
let takenQuestion: string | undefined;

/** A question that got no answer counts, too: after the last free one many sign up. */
function readUnansweredQuestion(): string | undefined {
  const { messages, textInQuestion } = freeChatStore.getState();
  const last = messages.at(-1);
  const question = textInQuestion?.text ?? (last?.isAssistant ? '' : last?.text);
  return question === takenQuestion ? '' : question;
}

function draftTextOf(draftKey: string): string {
  const asked = draftKey === FREE_CHAT_DRAFT && readUnansweredQuestion();
  return [asked, readDraft(draftKey)].filter(Boolean).join('\n');
}

function storeDrafts(): void {
  // What an earlier user has left here waits for him, until somebody writes in its place.
  if (isBrowserTabOfSignedOutUser() && !COMPOSERS.some(draftTextOf)) return;
  releaseBrowserTab();
  for (const draftKey of COMPOSERS) sessionStore.setItem(storageKeyOf(draftKey), draftTextOf(draftKey));
}

function removeTakenDraft({ data: words }: MessageEvent<string>): void {
  const taken = COMPOSERS.filter((draftKey) => draftTextOf(draftKey) === words);
  const question = readUnansweredQuestion();
  // He may have written on here.
  if (question && `${words}\n`.startsWith(`${question}\n`)) takenQuestion = question;
  for (const draftKey of taken) writeDraft(draftKey, '');
  storeDrafts();
}

/** Brings back what an earlier visit has left. Returns how to stop. */
export function keepVisitorDrafts(): () => void {
  const isOthers = isBrowserTabOfSignedOutUser();
  for (const draftKey of COMPOSERS) {
    writeDraft(draftKey, (!isOthers && sessionStore.getItem(storageKeyOf(draftKey))) || '');
  }
  const stops = [draftStore.subscribe(storeDrafts), freeChatStore.subscribe(storeDrafts)];
  const takings = openTakenDraftChannel();
  takings?.addEventListener('message', removeTakenDraft);
  return () => {
    takings?.close();
    for (const stop of stops) stop();
  };
}

/** What was typed in one of the free chat's composers. */
export function takeVisitorDraft(draftKey: string): string {
  const words = sessionStore.getItem(storageKeyOf(draftKey)) ?? '';
  sessionStore.removeItem(storageKeyOf(draftKey));
  const takings = openTakenDraftChannel();
  if (words) takings?.postMessage(words);
  takings?.close();
  return words;
}
