import { idsOf, keepAgain } from '~/attachments/keptFiles';
import { sleep } from '~/foundation/format/sleep';
import { isRefusal, toHttpError } from '~/foundation/http/httpError';
import { editKeyOf, withdrawOffer } from '~/messages/composer/composerDraft';
import { findChat, isBusy, updateMessage } from '../chatStore';
import { passOnDraft } from '../drafts/dropDrafts';
import { bringBack } from '../drafts/keepDrafts';
import { hasRoomForDraft } from '../drafts/wholeDraft';
import { removeMessages } from '../editing/deleteMessages';
import { answerTo, beginQuestion, moveQuestion, raiseAfter } from '../questions/moveQuestion';
import { meaningOf } from '../questions/questionStates';
import { findOpen, findQuestion } from '../questions/questionsUnderWay';
import { lookAtMessages } from './openQuestions';
import { TURN_MS } from './patience';
import { welcomeAnswer } from './receiveAnswer';
import { type SendOptions, submit } from './submit';

/** Asks again what failed, in place of the question that got no answer. One that is still open is looked for first. */
export async function repeatQuestion(key: string, options?: SendOptions): Promise<void> {
  const chat = findChat(key);
  const asked = chat?.send.asked;
  if (!chat || !asked || isBusy(chat)) return;
  const { id, text, attachments } = asked;
  const open = findOpen(key, id);
  if (open && !meaningOf(open.state).mayBeAskedAnew) {
    moveQuestion(key, id, 'sought');
    while (findChat(key)?.send.isAwaitingAnswer) await sleep(TURN_MS);
    const { send } = findChat(key) ?? {};
    // Still open, answered, deleted or refused.
    if (findOpen(key, id) || send?.asked?.id !== id || !send.error || isRefusal(send.error)) return;
  }
  keepAgain([...idsOf(attachments.pictures), attachments.document?.textId ?? '']);
  const { state = 'failing' } = findQuestion(key, id) ?? {};
  beginQuestion(key, asked);
  raiseAfter(key, id);
  try {
    // The service may have answered it since: then there is nothing to ask again.
    if ((await lookAtMessages(key, id)) === 'answered') return welcomeAnswer(key, id);
    await keepEdit(key, id);
    const answer = answerTo(key, id);
    await removeMessages(key, answer ? [id, answer.id] : [id]);
  } catch (failure) {
    // One that was open is still looked for, here and on the next page. Its deletion may have gone through: a look tells.
    if (state !== 'refused') updateMessage(key, id, { messageId: undefined });
    return moveQuestion(key, id, state, toHttpError(failure));
  }
  await submit(key, { ...options, text, attachments });
}

/** What was typed in the question's place would go with it. */
async function keepEdit(key: string, id: string): Promise<void> {
  const edit = editKeyOf(findChat(key)?.messages.find((message) => message.id === id) ?? { id });
  await bringBack(edit);
  if (hasRoomForDraft(edit)) withdrawOffer(edit);
  else await passOnDraft(edit, key);
}
