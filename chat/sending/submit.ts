// What happens to a message from the press of a button until its answer begins. Every text that is sent goes this way,
// whichever window it comes from. Whatever goes wrong, it ends up where it can be sent again.
import { toHttpError } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { userStore } from '~/foundation/shell/user';
import { toasts } from '~/foundation/ui/toasts';
import { fillComposer } from '~/messages/composer/composerDraft';
import type { ChatMessage } from '~/messages/types';
import { type Attachments, describePictures, returnAttachments } from '../attachments/attachments';
import { cutTitle, ensureChat } from '../changes/chatCreation';
import { saveChange, waitForChanges } from '../changes/saveChange';
import { findChat, removeMessage, updateChat, updateSend } from '../chatStore';
import { cancelEdit } from '../editing/composerEdit';
import { defaultModel, IDLE } from '../newChat';
import { createMessage } from '../newMessage';
import type { Chat, ChatPlace, SendMessageBody } from '../types';
import { fetchAnswer, receiveAnswer } from './answers';
import { chooseLinks } from './linkQuestion';
import { loadMessages } from './loadMessages';
import { type HandOver, refusalInWords } from './mediaRequest';

export interface SendOptions {
  /** Links aren't asked about. */
  skipLinks?: boolean;
  /** Named where several models are asked the same. */
  model?: string;
  /** Without one a refusal stays where the message is. */
  handOver?: HandOver;
}

export interface Draft extends SendOptions {
  text: string;
  attachments: Attachments;
}

/** Resolves when the answer is complete. */
export async function submit(place: ChatPlace, draft: Draft): Promise<void> {
  const { text, attachments } = draft;
  cancelEdit(place);
  const entry = findChat(place);
  if (!entry) return;
  const model = entry.model || defaultModel();
  const question = createQuestion(draft, model);
  updateChat(place, {
    model,
    messages: [...entry.messages, question],
    send: { ...IDLE, isAwaitingAnswer: true, lastText: text, lastAttachments: attachments },
  });
  await Promise.all([loadMessages(place.id), waitForChanges(place.id)]);

  const chat = await findOrCreateChat(place, question, draft);
  if (!chat) return;
  if (attachments.pictures.length > 0) await askAboutPictures(chat, draft, entry.id === 0);
  else {
    const body = await writeBody(chat, draft);
    // The chat may have been deleted while the user was asked about links.
    if (findChat(chat)) await fetchAnswer(chat, question, body, draft.handOver);
  }
}

function createQuestion({ text, attachments: { pictures, document } }: Draft, chatModel: string): ChatMessage {
  const images = pictures.map(({ url }) => url);
  return createMessage({
    text: [text, document?.text].filter(Boolean).join('\n\n'),
    isAssistant: false,
    chatModel,
    ...(images.length > 0 && { images, imageUrl: images[0] }),
  });
}

function titleOf({ text, attachments: { document } }: Draft): string {
  return document?.text || text.trim() || translate('chat:new_chat');
}

async function findOrCreateChat(place: ChatPlace, question: ChatMessage, draft: Draft): Promise<Chat | undefined> {
  const chat = findChat(place);
  if (!chat) return undefined;
  if (chat.id !== 0) {
    const isFirst = chat.hasLoadedMessages && chat.messages.length === 1;
    if (isFirst && !chat.assistant && !hasOwnTitle(chat)) nameChat(chat, titleOf(draft));
    return chat;
  }
  try {
    return await ensureChat(chat, titleOf(draft));
  } catch (cause) {
    const failure = toHttpError(cause);
    removeMessage(place, question.id);
    if (draft.handOver?.(place, failure)) {
      updateSend(place, IDLE);
      return undefined;
    }
    returnDraft(chat, draft);
    // The service in trouble is worth another try; a refusal stays on screen with the ways out of it.
    if (failure.statusCode >= 500) toasts.errorToast(translate('common:unknown_error_repeat'));
    else updateSend(place, { error: refusalInWords(failure) });
    return undefined;
  }
}

/** Made before its first message, a chat is called "New chat" or after its prompt. Any other title was given by the user. */
const hasOwnTitle = ({ title, prompt }: Chat): boolean =>
  !['', translate('chat:new_chat'), cutTitle(prompt?.text ?? '')].includes(title);

function nameChat(chat: Chat, text: string): void {
  const title = cutTitle(text);
  updateChat(chat, { title });
  // The chat goes on under its old name elsewhere when this fails; nothing is lost by it.
  saveChange(chat.id, { title }).catch(() => {});
}

export function returnDraft(chat: Chat, { text, attachments }: Draft): void {
  updateSend(chat, IDLE);
  fillComposer(text, chat.key);
  returnAttachments(chat.key, attachments);
}

async function writeBody(chat: Chat, { text, attachments, skipLinks, model }: Draft): Promise<SendMessageBody> {
  const fileId = attachments.document?.fileId;
  if (chat.assistant) return { text, chatId: chat.id, fileId, assistantId: chat.assistant.id };
  return {
    text: [text, attachments.document?.text].filter(Boolean).join(' '),
    chatId: chat.id,
    withPotentialQuestions: userStore.getState().user?.settings?.isPotentialQuestionsActive ?? false,
    fileId,
    promtId: chat.promptId ?? undefined,
    linksToParse: skipLinks ? [] : await chooseLinks(chat, text),
    model,
  };
}

async function askAboutPictures(chat: Chat, { text, attachments }: Draft, isNew: boolean): Promise<void> {
  if (isNew) updateChat(chat, { title: translate('chat:recognize_photo') });
  try {
    const answer = await describePictures(chat.id, attachments.pictures, text);
    if (!answer) throw new Error(translate('common:unknown_error_repeat'));
    if (isNew) nameChat(chat, answer);
    receiveAnswer(chat, createMessage({ text: answer, isAssistant: true, chatModel: chat.model }));
    updateSend(chat, { isAwaitingAnswer: false });
  } catch (failure) {
    updateSend(chat, { isAwaitingAnswer: false, error: toHttpError(failure) });
  }
}
