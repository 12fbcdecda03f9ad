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
/** The sent texts that another browser tab has moved to the user's chat. */
const takenTexts = new Set<string>();

/**
 * Returns what the visitor has sent from a composer without getting an answer or a picture yet. It counts as a draft,
 * because a question beyond the free limit gets no answer, and many visitors sign up at that moment.
 */
function readUnansweredTexts(draftKey: string): string[] {
  const { messages, pictureOrders } = freeChatStore.getState();
  // Local messages aren't answers. They only ask whether the model should read the linked pages.
  const lastAnswer = messages.findLastIndex(({ isAssistant, isLocal }) => isAssistant && !isLocal);
  const questions = messages.slice(lastAnswer + 1).filter(({ isAssistant }) => !isAssistant);
  const sent = { [FREE_CHAT_DRAFT]: questions, [FREE_IMAGES_DRAFT]: pictureOrders }[draftKey] ?? [];
  // The chat shows a question with links a second time when the visitor has decided.
  return [...new Set(sent.map(({ text }) => text))].filter((text) => !takenTexts.has(text));
}

const draftTextOf = (draftKey: string): string =>
  [...readUnansweredTexts(draftKey), readDraft(draftKey)].filter(Boolean).join('\n');

function storeDrafts(): void {
  // If a user's session has ended, their drafts stay in this browser tab until the user signs in again. But they are
  // deleted as soon as a visitor types something here.
  if (isBrowserTabOfSignedOutUser() && !COMPOSERS.some(draftTextOf)) return;
  releaseBrowserTab();
  for (const draftKey of COMPOSERS) sessionStore.setItem(storageKeyOf(draftKey), draftTextOf(draftKey));
}

function removeTakenDraft({ data: words }: MessageEvent<string>): void {
  const taken = COMPOSERS.filter((draftKey) => draftTextOf(draftKey) === words);
  // `words` is the text that another browser tab has moved to the user's chat. If `words` begins with texts that were
  // sent, this browser tab must not move them again. They are compared one by one, because the visitor may have sent or
  // typed more here since.
  let rest = `${words}\n`;
  for (const text of COMPOSERS.flatMap(readUnansweredTexts)) {
    if (!rest.startsWith(`${text}\n`)) continue;
    takenTexts.add(text);
    rest = rest.slice(text.length + 1);
  }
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

/** Tells whether a text of one of the free chat's composers is stored. */
export const hasVisitorDraft = (draftKey: string): boolean => Boolean(sessionStore.getItem(storageKeyOf(draftKey)));

/**
 * Returns the stored text of one of the free chat's composers, and removes it here and in other browser tabs. Returns
 * null if the text has been taken before. If the visitor has typed in another composer only, the text is empty.
 */
export function takeVisitorDraft(draftKey: string): string | null {
  const words = sessionStore.getItem(storageKeyOf(draftKey));
  sessionStore.removeItem(storageKeyOf(draftKey));
  const takings = openTakenDraftChannel();
  if (words) takings?.postMessage(words);
  takings?.close();
  return words;
}
