// The titles that chats get automatically, until the user renames them.
import { translate } from '~/foundation/shell/language';
import { findChat, updateChat } from '../chatStore';
import type { Chat } from '../types';
import { saveChange } from './saveChange';

const TITLE_LENGTH = 150;

/** Returns the beginning of a text, cut to the greatest length of a chat's title. */
export const cutTitle = (text: string): string => text.slice(0, TITLE_LENGTH);

/**
 * Returns whether the user has renamed a chat. Works only until the chat's first question is sent, or answered if it has
 * photos, because a later automatic title can look like the user's own.
 */
export const hasUserTitle = ({ title, automaticTitle, prompt }: Chat): boolean =>
  // The automatic titles until then: "New chat", "Photo recognition", the beginning of the first question, or the
  // beginning of the chat's prompt (a permanent instruction). Only earlier versions of the client chose the prompt.
  ![
    '',
    automaticTitle,
    translate('chat:new_chat'),
    translate('chat:recognize_photo'),
    cutTitle(prompt?.text ?? ''),
  ].includes(title);

/** Gives a chat an automatic title: the beginning of the text. */
export function setAutomaticTitle(chat: Chat, text: string): void {
  const title = cutTitle(text);
  if (title === chat.title) return;
  updateChat(chat.key, { title, automaticTitle: title });
  // If this fails, other devices show the old title, which does no harm.
  saveChange(chat.key, { title }).catch(() => {});
}

/** Names a chat after the answer to its first question if this question has photos, unless the user has renamed it. */
export function nameAfterPhotoAnswer(key: string, questionId: string, answer: string): void {
  const chat = findChat(key);
  const [first] = chat?.hasLoadedMessages ? chat.messages : [];
  if (!chat || chat.assistant || first?.id !== questionId || !first.images) return;
  if (!hasUserTitle(chat)) setAutomaticTitle(chat, answer);
}

/**
 * Returns whether the title is the beginning of the first question, of any paragraph in that question, or of the first
 * answer. The text of an attached document is a part of the question. A chat that begins with a photo is named after
 * its first answer.
 */
export function isNamedAfterMessages({ title, messages: [question, answer] }: Chat): boolean {
  const text = question?.text ?? '';
  // Blanks at the ends don't count, because the titles of older chats lack them.
  const isTitle = (name: string) => cutTitle(name).trim() === title.trim();
  return [text, text.trim(), answer?.text ?? ''].some(isTitle) || text.includes(`\n\n${title}`);
}
