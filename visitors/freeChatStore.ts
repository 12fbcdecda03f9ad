// The state of the free chat. It is reset when the visitor leaves the page.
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
  /** How many free questions the visitor has used, and how many there are. Null while these numbers are loading. */
  usage: FreeUsage | null;
  messages: ChatMessage[];
  /** A question that is sent as soon as the visitor has decided whether the model should read the linked pages. */
  questionWithLinks: { text: string; links: string[] } | null;
  /**
   * The texts of the pictures that are being made. They are here, and not in `freePictures.ts`, because the page of the
   * signed-in user's chat loads `visitorDrafts.ts`, which reads them, and should load little else.
   */
  pictureOrders: readonly { text: string }[];
  isAwaitingAnswer: boolean;
  error: HttpError | null;
  /** The number of answers since the visitor opened the free chat. */
  answerCount: number;
}

const EMPTY_FREE_CHAT: FreeChat = {
  usage: null,
  messages: [],
  questionWithLinks: null,
  pictureOrders: [],
  isAwaitingAnswer: false,
  error: null,
  answerCount: 0,
};

/** The state of the free text chat. */
export const freeChatStore = create<FreeChat>(() => EMPTY_FREE_CHAT);

let visit = {};

/**
 * Returns an object that stands for this visit. After the visitor has left the page, the function returns another one,
 * so that late answers can be recognised and ignored.
 */
export const currentVisit = (): object => visit;

/** Empties the free chat. Answers that arrive later are ignored. */
export function resetFreeChat(): void {
  visit = {};
  freeChatStore.setState(EMPTY_FREE_CHAT);
}

/** Adds a message to the free chat. */
export function addFreeChatMessage(message: ChatMessage): void {
  const messages = [...freeChatStore.getState().messages, message];
  freeChatStore.setState({ messages });
  // At present, the client doesn't use this stored copy of the messages. After a reload, the free chat is empty.
  storeAndNotifyListeners(storageKeys.FREE_CHAT_MESSAGES, messages);
}
