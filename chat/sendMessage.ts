// What happens to a message from the press of the button until its answer begins. Whatever goes wrong on the way, the
// text ends up where it can be sent again.
import { isMobileUserAgent } from '~/foundation/config/platformInfo';
import { toHttpError } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { userStore } from '~/foundation/shell/user';
import { toasts } from '~/foundation/ui/toasts';
import { fillComposer } from '~/messages/composerDraft';
import type { ChatMessage } from '~/messages/types';
import { fetchAnswer, handOver, receiveAnswer, refusalOf } from './answers';
import { type Attachments, describePictures, hasAttachments, returnAttachments, takeAttachments } from './attachments';
import { saveChange, waitForChanges } from './chatChanges';
import { cutTitle, ensureChat } from './chatCreation';
import {
  type ChatPlace,
  chatStore,
  currentChat,
  findChat,
  isBusy,
  removeMessage,
  updateChat,
  updateSend,
} from './chatStore';
import { endEditInComposer } from './composerEdit';
import { chooseLinks } from './linkQuestion';
import { loadMessages } from './loadMessages';
import { deleteMarkedMessages } from './messageDeletion';
import { withoutMarks } from './messageMarks';
import { createMessage, defaultModel, IDLE } from './normalize';
import type { Chat, SendMessageBody } from './types';

interface Draft {
  text: string;
  attachments: Attachments;
  skipLinks: boolean;
}

/** Sends a text into the open chat, with what is attached. Resolves when the answer is complete. */
export async function sendMessage(text: string, { skipLinks = false } = {}): Promise<void> {
  const chat = currentChat();
  if (isBusy(chat)) {
    toasts.attentionToast(translate('chat:wait_last_message'));
    fillComposer(text, chat.key);
    return;
  }
  const attachments = takeAttachments();
  if (!text.trim() && !hasAttachments(attachments)) return;
  const draft = { text, attachments, skipLinks };
  // On phones the composer is where a message is edited.
  if (isMobileUserAgent() && !(await makeRoomForEdited(chat))) returnDraft(chat, draft);
  else await submit(chat, draft);
}

/** Sends a text in place of the message that is being edited, and of everything after it. */
export async function sendEdited(text: string): Promise<void> {
  const chat = currentChat();
  if (isBusy(chat) || !text.trim()) return;
  if (await makeRoomForEdited(chat)) await submit(chat, { text, attachments: IDLE.lastAttachments, skipLinks: false });
}

/** False when the edited message could not be deleted: then nothing may be sent in its place. */
async function makeRoomForEdited(chat: Chat): Promise<boolean> {
  if (!chat.messages.some(({ isEditing }) => isEditing)) return true;
  updateSend(chat, { isAwaitingAnswer: true });
  const isGone = await deleteMarkedMessages(chat);
  updateSend(chat, { isAwaitingAnswer: false });
  if (isGone) endEditInComposer(chat.key);
  return isGone;
}

/** Sends the last message again, in place of the one that failed. */
export async function repeatLastMessage(chatId: number): Promise<void> {
  const chat = chatStore.getState().chats.get(chatId) ?? currentChat();
  if (isBusy(chat)) return;
  const { lastText: text, lastAttachments: attachments } = chat.send;
  const last = chat.messages.at(-1);
  if (last && !last.isAssistant && last.messageId === undefined) removeMessage(chat, last.id);
  await submit(chat, { text, attachments, skipLinks: false });
}

async function submit(place: ChatPlace, draft: Draft): Promise<void> {
  const { text, attachments } = draft;
  const entry = findChat(place);
  if (!entry) return;
  const model = entry.model || defaultModel();
  const question = createQuestion(draft, model);
  updateChat(place, {
    model,
    messages: [...withoutMarks(entry.messages), question],
    send: { ...IDLE, isAwaitingAnswer: true, lastText: text, lastAttachments: attachments },
  });
  await Promise.all([loadMessages(place.id), waitForChanges(place.id)]);

  const chat = await findOrCreateChat(place, question, draft);
  if (!chat) return;
  if (attachments.pictures.length > 0) await askAboutPictures(chat, draft, entry.id === 0);
  else {
    const body = await writeBody(chat, draft);
    // The chat may have been deleted while the user was asked about links.
    if (findChat(chat)) await fetchAnswer(chat, question, body);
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
    // The first message names a chat that was made without one.
    const isEmpty = chat.hasLoadedMessages && chat.messages.length === 1;
    if (isEmpty && !chat.assistant) nameChat(chat, titleOf(draft));
    return chat;
  }
  try {
    return await ensureChat(chat, titleOf(draft));
  } catch (cause) {
    const failure = toHttpError(cause);
    removeMessage(place, question.id);
    if (handOver(failure)) {
      updateSend(place, IDLE);
      return undefined;
    }
    returnDraft(chat, draft);
    // The service in trouble is worth another try; a refusal stays on screen with the ways out of it.
    if (failure.statusCode >= 500) toasts.errorToast(translate('common:unknown_error_repeat'));
    else updateSend(place, { error: refusalOf(failure) });
    return undefined;
  }
}

function nameChat(chat: Chat, text: string): void {
  const title = cutTitle(text);
  updateChat(chat, { title });
  // The chat goes on under its old name elsewhere when this fails; nothing is lost by it.
  saveChange(chat.id, { title }).catch(() => {});
}

function returnDraft(chat: Chat, { text, attachments }: Draft): void {
  updateSend(chat, IDLE);
  fillComposer(text, chat.key);
  returnAttachments(attachments);
}

async function writeBody(chat: Chat, draft: Draft): Promise<SendMessageBody> {
  const { text, attachments } = draft;
  const fileId = attachments.document?.fileId;
  if (chat.assistant) return { text, chatId: chat.id, fileId, assistantId: chat.assistant.id };
  return {
    text: [text, attachments.document?.text].filter(Boolean).join(' '),
    chatId: chat.id,
    withPotentialQuestions: userStore.getState().user?.settings?.isPotentialQuestionsActive ?? false,
    fileId,
    promtId: chat.promptId ?? undefined,
    linksToParse: draft.skipLinks ? [] : await chooseLinks(chat, text),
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
