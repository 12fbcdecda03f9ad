// The free chat: it lives as long as its page.
import { create } from 'zustand';
import { storageKeys } from '~/foundation/config/storageKeys';
import { announceStorageChange } from '~/foundation/config/useLocalStorageState';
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

const EMPTY: FreeChat = {
  usage: null,
  messages: [],
  textInQuestion: null,
  isAwaitingAnswer: false,
  error: null,
  answerCount: 0,
};

export const freeChatStore = create<FreeChat>(() => EMPTY);

let visit = {};

/** An answer that comes after its page has gone belongs nowhere. */
export const currentVisit = (): object => visit;

export function endVisit(): void {
  visit = {};
  freeChatStore.setState(EMPTY);
}

export function addMessage(message: ChatMessage): void {
  const messages = [...freeChatStore.getState().messages, message];
  freeChatStore.setState({ messages });
  announceStorageChange(storageKeys.FREE_CHAT_MESSAGES, messages);
}
