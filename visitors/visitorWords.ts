// The free chat ends with its page. What its visitor was about to ask doesn't: it waits in this window for the next visit, or
// for the chat of whoever has signed up meanwhile, here or at another site.
import { storageKeys } from '~/foundation/config/storageKeys';
import { sessionStore } from '~/foundation/native/storage';
import { draftStore, readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { freeChatStore } from './freeChatStore';

export const FREE_CHAT_DRAFT = 'free-chat';

/** A question that got no answer counts, too: after the last free one many sign up. */
function keep(): void {
  const { messages, textInQuestion } = freeChatStore.getState();
  const last = messages.at(-1);
  const asked = textInQuestion?.text ?? (last?.isAssistant ? '' : last?.text);
  sessionStore.setItem(storageKeys.FREE_CHAT_WORDS, [asked, readDraft(FREE_CHAT_DRAFT)].filter(Boolean).join('\n'));
}

/** Brings back what an earlier visit has left. Returns how to stop. */
export function keepVisitorWords(): () => void {
  writeDraft(FREE_CHAT_DRAFT, sessionStore.getItem(storageKeys.FREE_CHAT_WORDS) ?? '');
  const stops = [draftStore.subscribe(keep), freeChatStore.subscribe(keep)];
  return () => {
    for (const stop of stops) stop();
  };
}

export function takeVisitorWords(): string {
  const words = sessionStore.getItem(storageKeys.FREE_CHAT_WORDS) ?? '';
  sessionStore.removeItem(storageKeys.FREE_CHAT_WORDS);
  return words;
}
