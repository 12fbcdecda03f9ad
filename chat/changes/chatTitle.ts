// What a chat is called for as long as its user hasn't named it himself.
import { translate } from '~/foundation/shell/language';
import { updateChat } from '../chatStore';
import type { Chat } from '../types';
import { saveChange } from './saveChange';

const TITLE_LENGTH = 150;

export const cutTitle = (text: string): string => text.slice(0, TITLE_LENGTH);

/** Made before its first message, a chat is called "New chat" or after its prompt. Any other title was given by the user. */
export const hasUserTitle = ({ title, automaticTitle, prompt }: Chat): boolean =>
  !['', automaticTitle, translate('chat:new_chat'), cutTitle(prompt?.text ?? '')].includes(title);

export function setAutomaticTitle(chat: Chat, text: string): void {
  const title = cutTitle(text);
  if (title === chat.title) return;
  updateChat(chat.key, { title, automaticTitle: title });
  // The chat goes on under its old name elsewhere when this fails; nothing is lost by it.
  saveChange(chat.key, { title }).catch(() => {});
}

/** After the first question, the document that came with it, or what was seen in its photo. */
export function isNamedAfterMessages({ title, messages: [question, answer] }: Chat): boolean {
  const text = question?.text.trim() ?? '';
  return [text, answer?.text ?? ''].some((name) => cutTitle(name) === title) || text.includes(`\n\n${title}`);
}
