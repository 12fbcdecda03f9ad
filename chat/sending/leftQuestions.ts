// What an earlier page has asked, and doesn't wait for any more.

import { NO_ATTACHMENTS } from '~/attachments/attachments';
import { findAttachments } from '~/attachments/keptAttachments';
import { isRefusal } from '~/foundation/http/httpError';
import { editKeyOf, readDraft } from '~/messages/composer/composerDraft';
import type { ChatMessage } from '~/messages/types';
import { chatStore, findChat, updateChat, updateSend } from '../chatStore';
import { passOnEdits } from '../drafts/keepDrafts';
import { createQuestion } from '../newMessage';
import { bare } from '../normalize';
import { placeStored } from '../questions/joinMessages';
import { answerTo, moveQuestion, takeBack } from '../questions/moveQuestion';
import { findOpen, forgetStored, questionsUnderWay, takeReturned, underWayStore } from '../questions/questionsUnderWay';
import { isSameQuestion, isTheirs, lacksId, learnIds } from '../questions/sameMessage';
import { withConversation } from '../renewals';
import type { Asked, Chat } from '../types';
import { closeUnlessAnswered, isStored, watchQuestion } from './openQuestions';
import { loadMessages } from './storedMessages';

/** For a chat that is opened. */
export async function loadConversation(key: string): Promise<void> {
  const shown = findChat(key);
  // Before anybody edits what is there already: its message gets the id by which it was asked.
  if (shown) void resumeLeft(shown);
  if (shown?.hasLoadedMessages) withConversation(({ renewConversation }) => renewConversation(key));
  await loadMessages(key);
  const chat = findChat(key);
  if (!chat) return;
  void resumeLeft(chat);
  withConversation(({ awaitAnswer }) => awaitAnswer(key));
  if (chat.hasLoadedMessages) void passOnEdits(chat.id, key);
}

// Those of a window that is gone may come when the messages are there already.
underWayStore.subscribe((questions) => {
  for (const chat of chatStore.getState().chats.values()) if (questions[chat.key]) void resumeLeft(chat);
});

/** What an earlier page sent has arrived, and its answer is waited for, or it goes back into the composer. */
async function resumeLeft({ key, model, hasLoadedMessages }: Chat): Promise<void> {
  const returned = hasLoadedMessages ? takeReturned(key) : [];
  if (returned.length === 0) return;
  // Where the history could not be loaded, only its end can have been asked by that page, or since. That is twice as far up as
  // for what this page has asked (`learnIds`), since others may have been asked after these.
  const { messages: known = [] } = findChat(key) ?? {};
  const { messageId: lastId = 0 } = known.at(-4 * returned.length - 1) ?? {};
  const left = await Promise.all(
    returned.map(async ({ id, text, attached, after }, place) => {
      const asked = { id, text, attachments: (attached && (await findAttachments(attached))) ?? NO_ATTACHMENTS };
      // Photos that the browser has lost may have arrived all the same.
      const images = attached?.pictures.length ? [] : undefined;
      const question = { images, ...createQuestion(asked, model), id };
      // Where that page didn't know what stood above, the last ones in the same words are meant, but for what was asked here.
      const same = known.filter((other) => isTheirs(other) && !other.isAssistant && isSameQuestion(question, other));
      const count = returned.slice(place).filter((other) => bare(other.text) === bare(text)).length;
      const { messageId = 0 } = same.at(-count) ?? {};
      return { asked, message: { ...question, after: after ?? Math.max(lastId, messageId - 1) } };
    }),
  );
  updateChat(key, ({ messages }) => ({ messages: placeStored(joinLeft(left, messages), questionsUnderWay(key)) }));
  // In the composer, each goes above the ones before.
  for (const { asked } of left.reverse()) {
    const answer = answerTo(key, asked.id);
    if (answer && findOpen(key, asked.id)?.jobId === undefined) {
      moveQuestion(key, asked.id, 'answered');
      forgetStored(key, asked.id, answer.messageId);
    } else void awaitLeft(key, asked);
  }
}

/** What has arrived stays where it is and as it is, also while it is being edited. The rest comes last. */
function joinLeft(left: readonly { message: ChatMessage }[], messages: readonly ChatMessage[]): ChatMessage[] {
  const asked = learnIds([...left.map(({ message }) => message), ...messages]).slice(0, left.length);
  const known = messages.map((message) => {
    const question = asked.find(({ messageId = 0 }) => messageId === message.messageId);
    return question ? { ...message, id: question.id, after: question.after } : message;
  });
  return [...known, ...asked.filter(lacksId)];
}

async function awaitLeft(key: string, asked: Asked): Promise<void> {
  const { id } = asked;
  // A later question is what the window shows.
  if (!findChat(key)?.send.asked) {
    updateSend(key, { asked });
    moveQuestion(key, id, 'sent');
  }
  const failure = await watchQuestion(key, id);
  if (!failure) return;
  // Where its user has been told and can repeat it, or does so, or puts it into other words, it stays.
  const isTold = findChat(key)?.send.asked?.id === id && findOpen(key, id)?.state !== 'sent';
  const isInUse = isTold || readDraft(editKeyOf({ id })) !== '';
  if (isInUse || isRefusal(failure) || isStored(key, id)) return closeUnlessAnswered(key, id, failure);
  takeBack(key, asked);
}
