// A chat without its messages: a list has nothing to draw anew while an answer grows.
import type { Chat } from './types';

export type ListedChat = Omit<Chat, 'messages'>;

const listedChats = new WeakMap<Chat, ListedChat>();

export function listed(chat: Chat): ListedChat {
  const known = listedChats.get(chat);
  if (known) return known;
  const { messages, ...rest } = chat;
  listedChats.set(chat, rest);
  return rest;
}

/** For a chat of which nothing but its messages has changed. */
export const keepListed = (earlier: Chat, changed: Chat): void => void listedChats.set(changed, listed(earlier));
