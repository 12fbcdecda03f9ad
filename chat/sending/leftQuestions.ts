// What an earlier page has asked, and doesn't wait for any more.
import { isRefusal } from '~/foundation/http/httpError';
import { NO_ATTACHMENTS, returnToComposer } from '../attachments/attachments';
import { findAttachments } from '../attachments/keptAttachments';
import { addMessage, chatStore, findChat, removeMessage, updateChat, updateMessage, updateSend } from '../chatStore';
import {
  findOpen,
  forgetQuestion,
  keepQuestion,
  type QuestionUnderWay,
  takeReturned,
  underWayStore,
} from '../drafts/questionsUnderWay';
import { createQuestion } from '../newMessage';
import type { Asked, Chat } from '../types';
import { placeStored } from './lateAnswers';
import { loadMessages } from './loadMessages';
import { refusalInWords } from './mediaRequest';
import { awaitInSight, closeQuestion, isStored, watchQuestion } from './openQuestions';
import { answerTo, moveQuestion, questionsLike } from './questionStates';

/** For a chat that is opened. */
export async function loadConversation(key: string): Promise<void> {
  await loadMessages(key);
  const chat = findChat(key);
  if (chat) void settleLeft(chat);
}

// Those of a window that is gone may come when the messages are there already.
underWayStore.subscribe((questions) => {
  for (const chat of chatStore.getState().chats.values()) if (questions[chat.key]) void settleLeft(chat);
});

/** What an earlier page sent has arrived, and its answer is waited for, or it goes back into the composer. */
async function settleLeft(chat: Chat): Promise<void> {
  if (!chat.hasLoadedMessages) return;
  const { key } = chat;
  const returned = takeReturned(key);
  if (returned.length === 0) return;
  const open: Asked[] = [];
  const unsent: Asked[] = [];
  for (const question of returned) {
    const { id, text, attached, alike } = question;
    const asked = { id, text, attachments: (attached && (await findAttachments(attached))) ?? NO_ATTACHMENTS };
    (alike === undefined ? unsent : open).push(asked);
    if (alike !== undefined) showLeft(chat, question, asked, alike);
  }
  // Each goes above the ones before.
  for (const asked of unsent.reverse()) {
    // First there, then no longer here: at no moment is it nowhere.
    returnToComposer(key, asked);
    forgetQuestion(key, asked.id);
  }
  updateChat(key, ({ messages }) => ({ messages: placeStored(key, messages) }));
  for (const asked of open.reverse()) {
    if (answerTo(key, asked.id)) moveQuestion(key, asked.id, 'answered');
    else void awaitLeft(key, asked);
  }
}

/** Among the messages, as what it was on its own page. */
function showLeft({ key, model }: Chat, question: QuestionUnderWay, asked: Asked, alike: number): void {
  const { id, sentAt = Date.now() } = question;
  // Of two in the same words each is one of its own.
  const others = (findChat(key)?.messages ?? []).filter((message) => !findOpen(key, message.id));
  const arrived = questionsLike(others, asked)[alike];
  if (arrived) updateMessage(key, arrived.id, { id });
  else addMessage(key, { ...createQuestion(asked, model), id });
  // The device's clock may have been set back meanwhile.
  keepQuestion(key, { ...question, sentAt: Math.min(sentAt, Date.now()), isAnswered: undefined });
}

async function awaitLeft(key: string, asked: Asked): Promise<void> {
  const { id } = asked;
  // A later question is what the window shows.
  const isShown = !findChat(key)?.send.asked;
  if (isShown) updateSend(key, { asked });
  if (isShown) moveQuestion(key, id, 'awaited');
  const end = watchQuestion(key, id);
  const isTold = isShown && !(await awaitInSight(key, id));
  const failure = await end;
  if (!failure) return;
  if (isRefusal(failure)) return void closeQuestion(key, id, refusalInWords(failure));
  // Where it can be repeated, it stays.
  if (isTold || isStored(key, id)) return;
  removeMessage(key, id);
  returnToComposer(key, asked);
  moveQuestion(key, id, 'settled');
}
