// The titles that chats get automatically, until the user renames them.
import { translate } from '~/foundation/shell/language';
import { updateChat } from '../chatStore';
import type { Chat } from '../types';
import { saveChange } from './saveChange';

const TITLE_LENGTH = 150;

/** Returns the beginning of a text, cut to the greatest length of a chat's title. */
export const cutTitle = (text: string): string => text.slice(0, TITLE_LENGTH);

/**
 * Returns whether the user has chosen the title. All other titles are automatic. If a chat is created on the service
 * before its first message, its automatic title is "New chat" or the beginning of its prompt.
 */
export const hasUserTitle = ({ title, automaticTitle, prompt }: Chat): boolean =>
  !['', automaticTitle, translate('chat:new_chat'), cutTitle(prompt?.text ?? '')].includes(title);

/** Gives a chat an automatic title: the beginning of the text. */
export function setAutomaticTitle(chat: Chat, text: string): void {
  const title = cutTitle(text);
  if (title === chat.title) return;
  updateChat(chat.key, { title, automaticTitle: title });
  // If this fails, other devices show the old title, which does no harm.
  saveChange(chat.key, { title }).catch(() => {});
}

/**
 * Returns whether the title is the beginning of the first question, of the document attached to it, or, if the question
 * has a photo, of the answer.
 */
export function isNamedAfterMessages({ title, messages: [question, answer] }: Chat): boolean {
  const text = question?.text.trim() ?? '';
  return [text, answer?.text ?? ''].some((name) => cutTitle(name) === title) || text.includes(`\n\n${title}`);
}
