// Turns what the service sends into what the client keeps.
import { IMAGE_FILE_EXTENSIONS } from '~/foundation/api/fileExtensions';
import { CHAT_FROM_SITE, DEFAULT_CHAT_CATEGORY, NEW_CHAT_ID, ROOT_FOLDER_ID } from '~/foundation/config/appConstants';
import { randomUuid } from '~/foundation/format/randomUuid';
import { displayNameOf, userStore } from '~/foundation/shell/user';
import type { Attachment, ChatMessage } from '~/messages/types';
import { getPlanDisplayName } from '~/plans/plans';
import { keyOfChat } from './chatKeys';
import type { Chat, Folder, SendState, ServerChat, ServerFolder, ServerMessage } from './types';

export const ASSISTANT_LABEL = 'Tavrin';

/** The user's name with the mark of the plan. */
function userLabel(): string {
  const { user } = userStore.getState();
  if (!user) return '';
  const mark = getPlanDisplayName(user.subscription?.type, true).split(' ')[1] ?? '';
  return `${displayNameOf(user)} ${mark}`.trim();
}

export const IDLE: SendState = {
  isAwaitingAnswer: false,
  isStreamRunning: false,
  error: null,
  lastText: '',
  lastAttachments: { pictures: [], document: null },
  linksInQuestion: [],
  hasStreamingError: false,
};

const UNTOUCHED = {
  isLoadingMessages: false,
  isSaving: false,
  isDeletingMessages: false,
  hasUnreadMessage: false,
  isBeingDeleted: false,
  send: IDLE,
};

export const defaultModel = (): string => userStore.getState().user?.currentChatModelWeb ?? '';

/** The entry from which the next chat begins; each folder has its own. */
export function createNewChat(folder?: Folder): Chat {
  return {
    ...UNTOUCHED,
    id: NEW_CHAT_ID,
    key: randomUuid(),
    title: '',
    model: folder?.model || defaultModel(),
    folderId: folder?.id ?? ROOT_FOLDER_ID,
    promptId: folder?.promptId ?? null,
    prompt: folder?.prompt ?? null,
    category: DEFAULT_CHAT_CATEGORY,
    from: CHAT_FROM_SITE,
    isPinned: false,
    assistant: null,
    messages: [],
    hasLoadedMessages: true,
  };
}

export function normalizeChat(chat: ServerChat): Chat {
  const messages = (chat.messages ?? []).map(normalizeMessage);
  return {
    ...UNTOUCHED,
    id: chat.id,
    key: keyOfChat(chat.id),
    title: chat.title,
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

export function normalizeFolder({ id, name, model, promtId, promt }: ServerFolder): Folder {
  return { id, name, model: model || null, promptId: promtId ?? null, prompt: promt ?? null, isSaving: false };
}

export function normalizeMessage(message: ServerMessage): ChatMessage {
  const { file, files } = message;
  const isAssistant = message.type === 'assistant';
  const images = [...(files ?? [])].filter(isPicture).map(({ uploadUrl }) => uploadUrl);
  if (images.length === 0 && file && isPicture(file)) images.push(file.uploadUrl);
  return {
    id: randomUuid(),
    messageId: message.id,
    text: message.text,
    isAssistant,
    label: isAssistant ? ASSISTANT_LABEL : userLabel(),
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
  return IMAGE_FILE_EXTENSIONS.has(name.slice(name.lastIndexOf('.')).toLowerCase());
}

/** A message that is written on this page. */
export function createMessage(message: Partial<ChatMessage> & Pick<ChatMessage, 'text' | 'isAssistant'>): ChatMessage {
  return {
    id: randomUuid(),
    label: message.isAssistant ? ASSISTANT_LABEL : userLabel(),
    createdAt: new Date().toISOString(),
    ...message,
  };
}
