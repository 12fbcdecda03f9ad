// Stores the texts that a visitor has typed in the free chat, for as long as the browser tab exists. They return when
// the visitor opens the free chat again. After a sign-up, here or through another site, they move to the user's chat.
import { storageKeys } from '~/foundation/config/storageKeys';
import { isBrowserTabOfSignedOutUser, releaseBrowserTab } from '~/foundation/http/pageOwner';
import { sessionStore } from '~/foundation/native/storage';
import { openBroadcastChannel } from '~/foundation/shell/browserTabs';
import { draftStore, readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { freeChatStore } from './freeChatStore';

/** The key of the draft in the free chat's tab for texts. */
export const FREE_CHAT_DRAFT = 'free-chat';
// The keys of the drafts in the tabs for pictures and films. These values are parts of storage keys, so they must stay.
export const FREE_IMAGES_DRAFT = 'free-images';
export const FREE_VIDEO_DRAFT = 'free-video';

const COMPOSERS = [FREE_CHAT_DRAFT, FREE_IMAGES_DRAFT, FREE_VIDEO_DRAFT];

const storageKeyOf = (draftKey: string) =>
  draftKey === FREE_CHAT_DRAFT ? storageKeys.FREE_CHAT_WORDS : `${storageKeys.FREE_CHAT_WORDS} ${draftKey}`;

/**
 * Opens the channel on which a browser tab tells the others that it has taken a draft. A new tab for the sign-up starts
 * with a copy of the drafts. When the new tab has taken a draft, the first tab must remove the original. The channel's
 * name must stay, because other browser tabs may still run an older version of the client.
 */
const openTakenDraftChannel = () => openBroadcastChannel('visitor words');
let takenQuestion: string | undefined;

/**
 * Returns the last question if it has no answer. It counts as a draft, because a question beyond the free limit gets no
 * answer, and many visitors sign up at that moment.
 */
function readUnansweredQuestion(): string | undefined {
  const { messages, questionWithLinks } = freeChatStore.getState();
  const last = messages.at(-1);
  const question = questionWithLinks?.text ?? (last?.isAssistant ? '' : last?.text);
  return question === takenQuestion ? '' : question;
}

function draftTextOf(draftKey: string): string {
  const asked = draftKey === FREE_CHAT_DRAFT && readUnansweredQuestion();
  return [asked, readDraft(draftKey)].filter(Boolean).join('\n');
}

function storeDrafts(): void {
  // If a user's session has ended, their drafts stay in this browser tab until the user signs in again. But they are
  // deleted as soon as a visitor types something here.
  if (isBrowserTabOfSignedOutUser() && !COMPOSERS.some(draftTextOf)) return;
  releaseBrowserTab();
  for (const draftKey of COMPOSERS) sessionStore.setItem(storageKeyOf(draftKey), draftTextOf(draftKey));
}

function removeTakenDraft({ data: words }: MessageEvent<string>): void {
  const taken = COMPOSERS.filter((draftKey) => draftTextOf(draftKey) === words);
  const question = readUnansweredQuestion();
  // `words` is the text that another browser tab has moved to the user's chat. If `words` begins with the unanswered
  // question, this browser tab must not move the question again. The question is compared on its own, because the
  // visitor may have typed more here since.
  if (question && `${words}\n`.startsWith(`${question}\n`)) takenQuestion = question;
  for (const draftKey of taken) writeDraft(draftKey, '');
  storeDrafts();
}

/**
 * Restores the stored drafts, and stores each change from now on. Also removes drafts that another browser tab has
 * moved to the user's chat. If the stored drafts belong to a user who has signed out, the composers start empty
 * instead. Returns a function that stops the storing and removing.
 */
export function keepVisitorDrafts(): () => void {
  const isOthers = isBrowserTabOfSignedOutUser();
  for (const draftKey of COMPOSERS) {
    writeDraft(draftKey, (!isOthers && sessionStore.getItem(storageKeyOf(draftKey))) || '');
  }
  const stops = [draftStore.subscribe(storeDrafts), freeChatStore.subscribe(storeDrafts)];
  const takenDraftChannel = openTakenDraftChannel();
  takenDraftChannel?.addEventListener('message', removeTakenDraft);
  return () => {
    takenDraftChannel?.close();
    for (const stop of stops) stop();
  };
}

/** Returns the stored text of one of the free chat's composers, and removes it here and in other browser tabs. */
export function takeVisitorDraft(draftKey: string): string {
  const words = sessionStore.getItem(storageKeyOf(draftKey)) ?? '';
  sessionStore.removeItem(storageKeyOf(draftKey));
  const takings = openTakenDraftChannel();
  if (words) takings?.postMessage(words);
  takings?.close();
  return words;
}
