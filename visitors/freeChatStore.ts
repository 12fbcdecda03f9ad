// The free chat: it lives as long as its page.
import { create } from 'zustand';
import { storageKeys } from '~/foundation/config/storageKeys';
import { storeAndNotifyListeners } from '~/foundation/config/useLocalStorageState';
import type { HttpError } from '~/foundation/http/httpError';
import type { ChatMessage } from '~/messages/types';

interface FreeUsage {
  count: number;
  max: number;
}

interface FreeChat {
  /** Unknown until the service has answered. */
  usage: FreeUsage | null;
  messages: ChatMessage[];
  /** A text that waits for the visitor to say whether the pages behind its links are to be read. */
  textInQuestion: { text: string; links: string[] } | null;
  isAwaitingAnswer: boolean;
  error: HttpError | null;
  /** Answers received on this visit. */
  answerCount: number;
}

const EMPTY_FREE_CHAT: FreeChat = {
  usage: null,
  messages: [],
  textInQuestion: null,
  isAwaitingAnswer: false,
  error: null,
  answerCount: 0,
};

export const freeChatStore = create<FreeChat>(() => EMPTY_FREE_CHAT);

let visit = {};

/** An answer that comes after its page has gone belongs nowhere. */
export const currentVisit = (): object => visit;

export function resetFreeChat(): void {
  visit = {};
  freeChatStore.setState(EMPTY_FREE_CHAT);
}

export function addFreeChatMessage(message: ChatMessage): void {
  const messages = [...freeChatStore.getState().messages, message];
  freeChatStore.setState({ messages });
  storeAndNotifyListeners(storageKeys.FREE_CHAT_MESSAGES, messages);
}
