// What an earlier page has asked, and doesn't wait for any more.

import { NO_ATTACHMENTS } from '~/attachments/attachments';
import { loadKeptAttachments } from '~/attachments/keptAttachments';
import { isRefusal } from '~/foundation/http/httpError';
import { editDraftKeyOf, readDraft } from '~/messages/composer/composerDraft';
import type { ChatMessage } from '~/messages/types';
import { chatStore, findChat, updateChat, updateSendState } from '../chatStore';
import { moveOrphanedEdits } from '../drafts/keepDrafts';
import { createQuestion } from '../newMessage';
import { withoutWhitespace } from '../normalize';
import { placeStoredMessages } from '../questions/mergeMessages';
import {
  findOpenQuestion,
  forgetAnsweredQuestion,
  questionsUnderWay,
  questionsUnderWayStore,
  takeRestoredQuestions,
} from '../questions/questionsUnderWay';
import {
  isAwaitingServiceId,
  isSameQuestion,
  isUnmatchedStoredMessage,
  matchStoredMessages,
} from '../questions/sameMessage';
import { findAnswer, returnQuestionToComposer, setQuestionState } from '../questions/setQuestionState';
import { withConversationRefresh } from '../renewals';
import type { Chat, QuestionWithAttachments } from '../types';
import { closeUnlessAnswered, isQuestionStored, watchQuestion } from './openQuestions';
import { loadMessages } from './storedMessages';

/** For a chat that is opened. */
export async function loadConversation(key: string): Promise<void> {
  const shown = findChat(key);
  // Before anybody edits what is there already: its message gets the id by which it was asked.
  if (shown) void resumeRestoredQuestions(shown);
  if (shown?.hasLoadedMessages) withConversationRefresh(({ refreshConversation }) => refreshConversation(key));
  await loadMessages(key);
  const chat = findChat(key);
  if (!chat) return;
  void resumeRestoredQuestions(chat);
  withConversationRefresh(({ pollForRemoteAnswer }) => pollForRemoteAnswer(key));
  if (chat.hasLoadedMessages) void moveOrphanedEdits(chat.id, key);
}

// Those of a window that is gone may come when the messages are there already.
questionsUnderWayStore.subscribe((questions) => {
  for (const chat of chatStore.getState().chats.values()) if (questions[chat.key]) void resumeRestoredQuestions(chat);
});

/** What an earlier page sent has arrived, and its answer is waited for, or it goes back into the composer. */
async function resumeRestoredQuestions({ key, model, hasLoadedMessages }: Chat): Promise<void> {
  const returned = hasLoadedMessages ? takeRestoredQuestions(key) : [];
  if (returned.length === 0) return;
  // Where the history could not be loaded, only its end can have been asked by that page, or since. That is twice as far up as
  // for what this page has asked (`learnIds`), since others may have been asked after these.
  const { messages: known = [] } = findChat(key) ?? {};
  const { messageId: lastId = 0 } = known.at(-4 * returned.length - 1) ?? {};
  const left = await Promise.all(
    returned.map(async ({ id, text, attached, after }, place) => {
      const asked = { id, text, attachments: (attached && (await loadKeptAttachments(attached))) ?? NO_ATTACHMENTS };
      // Photos that the browser has lost may have arrived all the same.
      const images = attached?.pictures.length ? [] : undefined;
      const question = { images, ...createQuestion(asked, model), id };
      // Where that page didn't know what stood above, the last ones in the same words are meant, but for what was asked here.
      const same = known.filter(
        (other) => isUnmatchedStoredMessage(other) && !other.isAssistant && isSameQuestion(question, other),
      );
      const count = returned
        .slice(place)
        .filter((other) => withoutWhitespace(other.text) === withoutWhitespace(text)).length;
      const { messageId = 0 } = same.at(-count) ?? {};
      return { asked, message: { ...question, after: after ?? Math.max(lastId, messageId - 1) } };
    }),
  );
  updateChat(key, ({ messages }) => ({
    messages: placeStoredMessages(mergeRestoredQuestions(left, messages), questionsUnderWay(key)),
  }));
  // In the composer, each goes above the ones before.
  for (const { asked } of left.reverse()) {
    const answer = findAnswer(key, asked.id);
    if (answer && findOpenQuestion(key, asked.id)?.jobId === undefined) {
      setQuestionState(key, asked.id, 'answered');
      forgetAnsweredQuestion(key, asked.id, answer.messageId);
    } else void watchRestoredQuestion(key, asked);
  }
}

/** What has arrived stays where it is and as it is, also while it is being edited. The rest comes last. */
function mergeRestoredQuestions(
  left: readonly { message: ChatMessage }[],
  messages: readonly ChatMessage[],
): ChatMessage[] {
  const asked = matchStoredMessages([...left.map(({ message }) => message), ...messages]).slice(0, left.length);
  const known = messages.map((message) => {
    const question = asked.find(({ messageId = 0 }) => messageId === message.messageId);
    return question ? { ...message, id: question.id, after: question.after } : message;
  });
  return [...known, ...asked.filter(isAwaitingServiceId)];
}

async function watchRestoredQuestion(key: string, asked: QuestionWithAttachments): Promise<void> {
  const { id } = asked;
  // A later question is what the window shows.
  if (!findChat(key)?.send.question) {
    updateSendState(key, { question: asked });
    setQuestionState(key, id, 'sent');
  }
  const failure = await watchQuestion(key, id);
  if (!failure) return;
  // Where its user has been told and can repeat it, or does so, or puts it into other words, it stays.
  const isTold = findChat(key)?.send.question?.id === id && findOpenQuestion(key, id)?.state !== 'sent';
  const isInUse = isTold || readDraft(editDraftKeyOf({ id })) !== '';
  if (isInUse || isRefusal(failure) || isQuestionStored(key, id)) return closeUnlessAnswered(key, id, failure);
  returnQuestionToComposer(key, asked);
}
