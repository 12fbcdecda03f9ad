// Converts the service's data into the types of the client.
import { IMAGE_FILE_EXTENSIONS } from '~/foundation/api/fileExtensions';
import { limitStackedMarks } from '~/foundation/format/limitStackedMarks';
import { randomUuid } from '~/foundation/format/randomUuid';
import type { Attachment, ChatMessage } from '~/messages/types';
import { CHAT_FROM_SITE, DEFAULT_CHAT_CATEGORY, ROOT_FOLDER_ID } from './chatIds';
import { keyOfChat } from './chatKeys';
import { INITIAL_CHAT_STATE } from './newChat';
import { authorLabel } from './newMessage';
import type { Chat, Folder, ServerChat, ServerFolder, ServerMessage } from './types';

/**
 * A chat without messages and one with an empty list end up alike: both get an empty array and
 * hasLoadedMessages false, so only a chat that arrives with at least one message counts as loaded.
 */
export function normalizeChat(chat: ServerChat): Chat {
  const messages = (chat.messages ?? []).map(normalizeMessage);
  return {
    ...INITIAL_CHAT_STATE,
    id: chat.id,
    key: keyOfChat(chat.id),
    title: limitStackedMarks(chat.title ?? ''),
    model: chat.model,
    folderId: chat.folderId ?? ROOT_FOLDER_ID,
    promptId: chat.promtId ?? null,
    prompt: chat.promt ?? null,
    category: chat.category || DEFAULT_CHAT_CATEGORY,
    from: chat.from ?? CHAT_FROM_SITE,
    isPinned: chat.isPinned ?? false,
    pluginType: chat.pluginType,
    assistant: chat.assistant ?? null,
    messages,
    hasLoadedMessages: messages.length > 0,
  };
}

/**
 * An empty model becomes null as well, and createNewChat then uses the default model. The prompt
 * fields turn only null and undefined into null, so an empty prompt text stays as it is.
 */
export function normalizeFolder({ id, name, model, promtId, promt }: ServerFolder): Folder {
  return { id, name, model: model || null, promptId: promtId ?? null, prompt: promt ?? null, isSaving: false };
}

/**
 * Each call gives the message a new id, so converting the same message twice yields two different
 * ids. The service's own id is kept in messageId.
 */
export function normalizeMessage(message: ServerMessage): ChatMessage {
  const { file, files } = message;
  const isAssistant = message.type === 'assistant';
  const images = [...(files ?? [])].filter(isPicture).map(({ uploadUrl }) => uploadUrl);
  // The single file counts only if the list has no picture, so a picture that is in both isn't
  // shown twice. With files a.png and b.pdf and file a.png, images holds one URL.
  if (images.length === 0 && file && isPicture(file)) images.push(file.uploadUrl);
  return {
    id: randomUuid(),
    messageId: message.id,
    text: message.text ?? '',
    isAssistant,
    label: authorLabel(isAssistant),
    chatModel: message.model,
    createdAt: message.createdAt,
    file: file ?? undefined,
    files: files ?? undefined,
    ...(images.length > 0 && { images, imageUrl: images[0] }),
    ...(file?.type === 'SPEECH' && { speechUrl: file.uploadUrl }),
  };
}

function isPicture({ type, name, uploadUrl }: Attachment): boolean {
  if (type === 'SPEECH' || !name || !uploadUrl) return false;
  // Compares the part from the last dot on, in lower case: "Photo.v2.PNG" gives ".png".
  return IMAGE_FILE_EXTENSIONS.has(name.slice(name.lastIndexOf('.')).toLowerCase());
}

/**
 * Removes all whitespace from a text. Texts are compared without it, because spaces and line breaks may have changed on
 * the way to the service and back.
 */
export const withoutWhitespace = (text: string): string => text.replace(/\s+/g, '');
