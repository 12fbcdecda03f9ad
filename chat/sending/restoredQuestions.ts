// Finds out what became of the questions that were still open when the page was closed or reloaded.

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
import type { Chat, QuestionWithAttachments } from '../types';
import { withConversationRefresh } from './conversationRefreshCode';
import { closeUnlessAnswered, isQuestionStored, watchQuestion } from './openQuestions';
import { findAnswer, returnQuestionToComposer, setQuestionState } from './setQuestionState';
import { loadMessages } from './storedMessages';

/** Loads a chat that is opened, and continues with its unfinished questions. */
export async function loadConversation(key: string): Promise<void> {
  const shown = findChat(key);
  // Must run before the user can edit a message that is shown already, because restored questions change the `id` of
  // their messages.
  if (shown) void resumeRestoredQuestions(shown);
  if (shown?.hasLoadedMessages) withConversationRefresh(({ refreshConversation }) => refreshConversation(key));
  await loadMessages(key);
  const chat = findChat(key);
  if (!chat) return;
  void resumeRestoredQuestions(chat);
  withConversationRefresh(({ pollForRemoteAnswer }) => pollForRemoteAnswer(key));
  if (chat.hasLoadedMessages) void moveOrphanedEdits(chat.id, key);
}

// The questions of a closed browser tab are sometimes restored later than the chat's messages. Then they are resumed
// here.
questionsUnderWayStore.subscribe((questions) => {
  for (const chat of chatStore.getState().chats.values()) if (questions[chat.key]) void resumeRestoredQuestions(chat);
});

/**
 * Shows the questions that were still open when the page was closed or reloaded, and waits for their answers. A
 * question that the service doesn't have goes back into the composer.
 */
async function resumeRestoredQuestions({ key, model, hasLoadedMessages }: Chat): Promise<void> {
  const returned = hasLoadedMessages ? takeRestoredQuestions(key) : [];
  if (returned.length === 0) return;
  // `after` is the service's id of the message above a question. It is missing if the question was sent before the
  // chat's messages had loaded. Such a question is searched for only among the chat's last messages: four for each
  // restored question, namely the question, its answer, and perhaps a newer question with its answer.
  const { messages: known = [] } = findChat(key) ?? {};
  const { messageId: lastId = 0 } = known.at(-4 * returned.length - 1) ?? {};
  const left = await Promise.all(
    returned.map(async ({ id, text, attached, after }, place) => {
      const asked = { id, text, attachments: (attached && (await loadKeptAttachments(attached))) ?? NO_ATTACHMENTS };
      // If the browser has lost the question's photos, `images` is an empty list. If it were undefined,
      // `isSameQuestion` wouldn't recognise the service's copy of the question, which still has the photos.
      const images = attached?.pictures.length ? [] : undefined;
      const question = { images, ...createQuestion(asked, model), id };
      // If the message above the question wasn't known, the question is matched with the last stored one that has the
      // same text. Questions that were asked after the reload don't count.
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
  // A question that returns to the composer is put above the text there, so the last question must come first.
  for (const { asked } of left.reverse()) {
    const answer = findAnswer(key, asked.id);
    if (answer && findOpenQuestion(key, asked.id)?.jobId === undefined) {
      setQuestionState(key, asked.id, 'answered');
      forgetAnsweredQuestion(key, asked.id, answer.messageId);
    } else void watchRestoredQuestion(key, asked);
  }
}

/**
 * Adds restored questions to a chat's messages. A question that the service has stored keeps its place and its state,
 * even while the user edits it. The others go to the end.
 */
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
  // The chat shows only the state of its latest question. The user may have asked a newer one since the reload.
  if (!findChat(key)?.send.question) {
    updateSendState(key, { question: asked });
    setQuestionState(key, id, 'sent');
  }
  const failure = await watchQuestion(key, id);
  if (!failure) return;
  // The question stays in the chat if the user has read there that no answer came, or has pressed "Repeat", or is
  // editing the question.
  const isTold = findChat(key)?.send.question?.id === id && findOpenQuestion(key, id)?.state !== 'sent';
  const isInUse = isTold || readDraft(editDraftKeyOf({ id })) !== '';
  if (isInUse || isRefusal(failure) || isQuestionStored(key, id)) return closeUnlessAnswered(key, id, failure);
  returnQuestionToComposer(key, asked);
}
