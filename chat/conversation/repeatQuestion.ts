import { photoIdsOf, storeFilesAgain } from '~/attachments/keptFiles';
import { sleep } from '~/foundation/format/sleep';
import { isRefusal, toHttpError } from '~/foundation/http/httpError';
import { editDraftKeyOf, removePrefilledDraft } from '~/messages/composer/composerDraft';
import { findChat, isBusy, updateMessage } from '../chatStore';
import { moveDraftToChat } from '../drafts/dropDrafts';
import { restoreDraft } from '../drafts/keepDrafts';
import { hasRoomForDraft } from '../drafts/wholeDraft';
import { propertiesOfState } from '../questions/questionStates';
import { findOpenQuestion, findQuestion } from '../questions/questionsUnderWay';
import { STATE_CHECK_INTERVAL_MS } from '../sending/answerTimeout';
import { checkForAnswer } from '../sending/openQuestions';
import { markAnsweredAndNotify } from '../sending/receiveAnswer';
import { beginQuestion, findAnswer, ignoreEarlierMatches, setQuestionState } from '../sending/setQuestionState';
import { type QuestionOptions, submitQuestion } from '../sending/submitQuestion';
import { deleteMessagesEverywhere } from './deleteMessages';

/**
 * Sends a question again when the user presses "Repeat" after a failure. If the answer may still come, this press waits
 * for the answer, and usually only the next press sends the question again.
 */
export async function repeatQuestion(key: string, options?: QuestionOptions): Promise<void> {
  const chat = findChat(key);
  const asked = chat?.send.question;
  if (!chat || !asked || isBusy(chat)) return;
  const { id, text, attachments } = asked;
  const open = findOpenQuestion(key, id);
  if (open && !propertiesOfState(open.state).canBeSentAgain) {
    setQuestionState(key, id, 'sought');
    while (findChat(key)?.send.isAwaitingAnswer) await sleep(STATE_CHECK_INTERVAL_MS);
    const { send } = findChat(key) ?? {};
    // Doesn't send the question again if its answer may still come, or if the question was answered, deleted or refused
    // during the wait.
    if (findOpenQuestion(key, id) || send?.question?.id !== id || !send.error || isRefusal(send.error)) return;
  }
  storeFilesAgain([...photoIdsOf(attachments.pictures), attachments.document?.textId ?? '']);
  const { state = 'failing' } = findQuestion(key, id) ?? {};
  beginQuestion(key, asked);
  ignoreEarlierMatches(key, id);
  let { halfAnswer } = asked;
  try {
    // The service may have answered the question since. Then nothing is sent again.
    if ((await checkForAnswer(key, id)) === 'answered') return markAnsweredAndNotify(key, id);
    await keepEdit(key, id);
    const answer = findAnswer(key, id);
    halfAnswer = answer ?? halfAnswer;
    await deleteMessagesEverywhere(key, answer ? [id, answer.id] : [id]);
  } catch (failure) {
    // The service may have deleted the question although the response to the deletion was lost. So `messageId` is
    // removed until a check finds the question on the service again. A refused question was never stored there.
    if (state !== 'refused') updateMessage(key, id, { messageId: undefined });
    // The question gets its earlier state back. If it was open, it stays open, so the client still polls for its
    // answer.
    return setQuestionState(key, id, state, toHttpError(failure));
  }
  await submitQuestion(key, { ...options, text, attachments, halfAnswer });
}

/** Moves the text of an unfinished edit into the composer. Otherwise it would be deleted together with its question. */
async function keepEdit(key: string, id: string): Promise<void> {
  const edit = editDraftKeyOf(findChat(key)?.messages.find((message) => message.id === id) ?? { id });
  await restoreDraft(edit);
  if (hasRoomForDraft(edit)) removePrefilledDraft(edit);
  else await moveDraftToChat(edit, key);
}
