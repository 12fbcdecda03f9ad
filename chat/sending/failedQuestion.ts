// Decides what becomes of a question that got no answer: the chat shows the error, the question returns to the composer,
// or the tab for pictures or films takes it. The text always ends up where the user can send it again.

import { mergeIntoDraft } from '~/attachments/attachments';
import { sleep } from '~/foundation/format/sleep';
import { type HttpError, isRefusal } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { refetchUser } from '~/foundation/shell/user';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { editDraftKeyOf } from '~/messages/composer/composerDraft';
import type { ChatMessage } from '~/messages/types';
import { removePromptIfDeleted } from '../changes/deletedPrompts';
import { ROOT_FOLDER_ID } from '../chatIds';
import { addMessage, findChat, removeMessage } from '../chatStore';
import { hasRoomForDraft } from '../drafts/wholeDraft';
import { isChatGone } from '../messageApi';
import { newChatOf } from '../openedChat';
import { replaceNewChat } from '../openNewChat';
import { belongsInComposer } from '../questions/questionsUnderWay';
import type { Chat, QuestionWithAttachments } from '../types';
import { STATE_CHECK_INTERVAL_MS } from './answerTimeout';
import { removeChatAndMoveDraft, replaceGoneChat } from './goneChats';
import { type HandOver, toReadableFailure } from './mediaRequest';
import { closeUnlessAnswered } from './openQuestions';
import { findAnswer, returnQuestionToComposer, setQuestionState } from './setQuestionState';

/** The part of a question's draft that is needed after a failure. */
type Draft = Omit<QuestionWithAttachments, 'id'> & { handOver?: HandOver };

/** Shows why a question got no answer, and keeps the question where the user can send it again. */
export async function showFailure(chat: Chat, question: ChatMessage, draft: Draft, failure: HttpError): Promise<void> {
  const { id, key } = chat;
  // The user has deleted the chat, so there is no place for an error.
  if (!findChat(key)) return;
  if (await tryHandOver(key, question, draft, failure)) return;
  if (failure.statusCode === 404 && (await isChatGone(id))) {
    await replaceGoneChat(chat);
    toastFailure(failure);
  } else {
    await closeUnlessAnswered(key, question.id, failure);
    // If the service hasn't taken the repeated question, the incomplete answer returns, because it is all that the user
    // has. It is now only on this page.
    if (draft.halfAnswer?.text && belongsInComposer(key, question.id))
      addMessage(key, { ...draft.halfAnswer, messageId: undefined, after: undefined }, question.id);
    // The plan or the number of answers that are left may have changed since the page loaded.
    if (failure.statusCode === 403) void refetchUser();
    // Without a connection, the user may ask several questions. They all stay in the chat until the connection and the
    // chat's earlier messages are back. Only then do those return to the composer that the user can't repeat. The latest
    // question can be repeated, so it stays until the user asks another one.
    const isLatest = () => findChat(key)?.send.question?.id === question.id;
    const isWaiting = () => navigator.onLine === false || findChat(key)?.hasLoadedMessages === false || isLatest();
    while (!failure.isAnswered && belongsInComposer(key, question.id) && isWaiting())
      await sleep(STATE_CHECK_INTERVAL_MS);
    const { messages = [] } = findChat(key) ?? {};
    // The user can repeat only the latest question of a chat. So if they have asked another question since, the failed
    // question returns to the composer. A question with an incomplete answer stays in the chat, because the answer must
    // not stand there alone.
    const canLeaveChat = !isLatest() && belongsInComposer(key, question.id) && !findAnswer(key, question.id);
    // If the user has sent the same text again since, if the chat contains it unsent, or if the user is about to delete
    // the question, for example by editing an earlier one, they don't need it in the composer. Then the question stays
    // in the chat.
    const place = messages.findIndex(({ id }) => id === question.id);
    const isInUse = messages.some((other, index) =>
      index === place
        ? other.isMarkedToDelete
        : other.text === question.text && (index > place || belongsInComposer(key, other.id)),
    );
    if (canLeaveChat && !isInUse && hasRoomForDraft(editDraftKeyOf(question)))
      returnQuestionToComposer(key, { ...draft, id: question.id });
  }
}

/** Handles the failure to create the chat for a question. The question leaves the chat. */
export async function handleFailedCreation(
  entry: Chat,
  question: ChatMessage,
  draft: Draft,
  failure: HttpError,
): Promise<void> {
  const { key } = entry;
  if (await tryHandOver(key, question, draft, failure)) return;
  const isNotFound = failure.statusCode === 404;
  // If the prompt was deleted, the user can now send the question again, without the prompt.
  const isPromptGone = isNotFound && (await removePromptIfDeleted(entry.promptId));
  removeMessage(key, question.id);
  // The chat couldn't be created. The user can't open it any more if they have begun another new chat, or if its
  // folder was deleted. Then the question moves to the composer of that other new chat, or of the new chat outside of
  // folders.
  const { key: nextKey } = newChatOf(entry.folderId);
  const isThere = nextKey === key;
  // In a folder, the status 404 means that another browser tab or device has deleted the folder or its prompt. If the
  // folder is gone, no chat can be created there any more.
  const isFolderGone = isThere && isNotFound && !isPromptGone && entry.folderId !== ROOT_FOLDER_ID;
  if (isFolderGone) {
    removeChatAndMoveDraft(entry);
    replaceNewChat(entry.folderId);
  } else if (isThere) mergeIntoDraft(key, draft);
  else removeChatAndMoveDraft(entry, nextKey);
  // After a fault of the service or a lost response, the user can simply try again, so a toast is enough. If the
  // service has refused the question, the error stays in the chat, because it offers ways out, such as another plan.
  const isTrouble = failure.statusCode >= 500 || !isRefusal(failure) || !isThere;
  setQuestionState(key, question.id, 'settled', isTrouble || isFolderGone ? null : toReadableFailure(failure));
  if (isFolderGone) toastFailure(failure);
  else if (isTrouble) toasts.errorToast(translate('common:unknown_error_repeat'));
}

/**
 * Hands a refused question over to the tab for pictures or films, and returns whether a tab has taken it. Attachments
 * that the tab can't take return to the composer.
 */
async function tryHandOver(key: string, { id }: ChatMessage, draft: Draft, failure: HttpError): Promise<boolean> {
  const left = await draft.handOver?.(key, failure, draft);
  if (!left) return false;
  returnQuestionToComposer(key, { id, text: '', attachments: left });
  return true;
}
