// Edits a question: in its place in the chat, or on phones in the composer. In both cases the edit has its own draft.
// The new version replaces the question and all messages after it.

import { maxPicturesOf } from '~/attachments/attachmentRules';
import { type Attachments, hasAttachments, readAttachments, reusePicturesOf } from '~/attachments/attachments';
import { getAnswersCount } from '~/foundation/api/userApi';
import { isMobileUserAgent } from '~/foundation/config/platformInfo';
import { HttpError, isRefusal, toHttpError } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { refetchUser, userStore } from '~/foundation/shell/user';
import { announce } from '~/foundation/ui/announcements';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import {
  editDraftKeyOf,
  markDraftAsUserText,
  prefillDraft,
  readDraft,
  writeDraft,
} from '~/messages/composer/composerDraft';
import type { ChatMessage } from '~/messages/types';
import { modelInfoOf, planNeededFor } from '~/models/modelDetails';
import { isNamedAfterMessages } from '../changes/chatTitle';
import { findChat, isBusy, updateChat, updateSendState } from '../chatStore';
import { type DraftEntry, readEntries } from '../drafts/draftEntries';
import { takeDraft } from '../drafts/dropDrafts';
import { restoreDraft } from '../drafts/keepDrafts';
import { calculateCost } from '../messageApi';
import { markForEdit } from '../messageMarks';
import { withDocumentText } from '../newMessage';
import { isUnmatchedStoredMessage } from '../questions/sameMessage';
import { beginQuestion } from '../sending/setQuestionState';
import { fetchMissingMessageIds } from '../sending/storedMessages';
import { type QuestionOptions, submitQuestion } from '../sending/submitQuestion';
import type { Chat } from '../types';
import { deleteMarkedMessages, leaveEdit, limitWait, refuseWhileBusy } from './deleteMessages';

/** Opens the edit of a question, and marks the messages that the edit will delete. */
export function editQuestion(key: string, message: ChatMessage): void {
  const chat = findChat(key);
  if (!chat || refuseWhileBusy(chat) || message.isAssistant) return;
  void restoreDraft(editDraftKeyOf(message));
  prefillDraft(message.text, editDraftKeyOf(message));
  const messages = markForEdit(chat.messages, message);
  updateChat(key, { messages });
  const later = messages.filter(({ isMarkedToDelete, isEditing }) => isMarkedToDelete && !isEditing);
  if (later.length > 0) announce(`${translate('common:delete')}: ${later.length}`);
  // Loads the message's id from the service, because the draft is found by this id after a reload.
  fetchMissingMessageIds(key).catch(() => {});
}

/**
 * On phones, opens an edit again that a reload has interrupted, because phones reload pages by themselves. Called when
 * the messages of the chat have loaded.
 */
export async function resumeEdit(key: string): Promise<void> {
  const id = findChat(key)?.id;
  const isGoingOn = ({ draft }: DraftEntry) => draft.editedIn === id && !draft.isWaiting;
  const entry = isMobileUserAgent() && readEntries().find(isGoingOn);
  // If the draft is already in memory, no reload has interrupted the edit. An edit that the user has
  // closed must stay closed.
  if (!entry || readDraft(entry.name)) return;
  await restoreDraft(entry.name);
  const chat = findChat(key);
  const message = chat?.messages.find((message) => editDraftKeyOf(message) === entry.name);
  if (!chat || !message || !readDraft(entry.name) || isBusy(chat)) return;
  // If the user has asked a question before the chat's messages arrived, they have left the edit, and the edit would
  // delete that question. Questions from before the reload can be matched, too, but they are older than the entry.
  const isNew = (other: ChatMessage) =>
    !isUnmatchedStoredMessage(other) && new Date(other.createdAt ?? 0).getTime() >= entry.savedAt;
  if (!chat.messages.some(isNew)) editQuestion(key, message);
}

const findEdited = (key: string): ChatMessage | undefined => findChat(key)?.messages.find(({ isEditing }) => isEditing);

/** Closes an edit and deletes its draft. */
export function cancelEdit(key: string): void {
  const edited = findEdited(key);
  if (edited) takeDraft(editDraftKeyOf(edited));
  leaveEdit(key);
}

/** Returns the key of the draft of an open edit, until the edit is sent. */
function openEditKeyOf(chat: Chat): string | undefined {
  const edited = isBusy(chat) ? undefined : chat.messages.find(({ isEditing }) => isEditing);
  return edited && editDraftKeyOf(edited);
}

/** Returns the key of the draft that the composer shows. On phones this is the draft of an open edit. */
export const composerKeyOf = (chat: Chat): string => (isMobileUserAgent() && openEditKeyOf(chat)) || chat.key;

/** Returns the key of the draft that gets dropped files: an open edit, unless the composer has the focus. */
export function dropKeyOf(chat: Chat): string {
  const hasComposerFocus = document.activeElement?.closest('form')?.querySelector('#main-chat');
  return (!hasComposerFocus && openEditKeyOf(chat)) || composerKeyOf(chat);
}

/** Sends the new version of the question that is being edited. */
export async function sendEdited(key: string, text: string, options?: QuestionOptions): Promise<void> {
  const chat = findChat(key);
  const edited = findEdited(key);
  if (!chat || !edited) return;
  // The composer of a phone has just cleared the text. The text stays in the draft until the old version is deleted.
  writeDraft(editDraftKeyOf(edited), text);
  if (refuseWhileBusy(chat)) return;
  const attachments = await tryDeleteOldVersion(chat, edited, text);
  if (attachments) await submitQuestion(key, { ...options, text, attachments });
}

/**
 * Deletes the old version of a question and all messages after it. Resolves with the attachments of the new version:
 * the old pictures and the newly attached files. Resolves with undefined, and deletes nothing, if the question can't be
 * replaced.
 */
async function tryDeleteOldVersion(chat: Chat, edited: ChatMessage, text: string): Promise<Attachments | undefined> {
  const added = readAttachments(editDraftKeyOf(edited));
  if (!text.trim() && !hasAttachments(added)) return undefined;
  if (added.document && edited.images?.length) {
    toasts.errorToast(translate('common:cannot_upload_document_with_images'));
    return undefined;
  }
  const limit = maxPicturesOf('chat');
  if (added.pictures.length > Math.max(0, limit - (edited.images?.length ?? 0))) {
    toasts.errorToast(translate('chat:too_many_files', { count: limit }));
    return undefined;
  }
  const attachments = { document: added.document, pictures: [...reusePicturesOf(edited), ...added.pictures] };
  const next = readDraft(chat.key);
  markDraftAsUserText(editDraftKeyOf(edited));
  const putBack = beginQuestion(chat.key, { id: edited.id, text, attachments });
  const refusal = await findRefusal(chat, chat.assistant ? text : withDocumentText(text, added.document));
  // The user may have cancelled the edit during the request.
  if (!refusal && findEdited(chat.key) && (await deleteMarkedMessages(chat.key))) {
    // If the chat's title comes from the old version, the title is marked as automatic, so that the new version
    // replaces it.
    if (chat.messages[0] === edited && isNamedAfterMessages(chat)) updateChat(chat.key, { automaticTitle: chat.title });
    return attachments;
  }
  // The old version wasn't replaced. On phones, the text of the edit would now return to the composer. If the user has
  // begun the next question there, the edit is closed instead. Its text returns when the user edits the message again.
  if (isMobileUserAgent() && readDraft(chat.key) !== next) leaveEdit(chat.key);
  putBack();
  if (refusal) toastFailure(refusal);
  // The chat shows this failure together with what the user can do, for example buy more requests.
  if (refusal?.statusCode === 403) updateSendState(chat.key, { question: null, error: refusal });
  return undefined;
}

/** A text costs the model's price once more for each further part of this length. */
const PRICED_LENGTH = 6000;

/** Returns the lowest possible price of the answer, as if the chat were short, because the edit deletes messages. */
async function priceOf({ id, promptId, model }: Chat, text: string): Promise<number> {
  const cost = await calculateCost({ text, chatId: id, promtId: promptId, model }).catch(() => undefined);
  if (!cost) return 1;
  const coefficient = cost.requestLengthCoefficient || 1;
  const steps = Math.min(coefficient, Math.max(1, Math.ceil(text.length / PRICED_LENGTH)));
  return Math.max(1, Math.floor((cost.decreasedRequestCount / coefficient) * steps));
}

const refusalOf = (type: string, message: string) => new HttpError(403, { message, type });

/**
 * Returns why the question can't be sent now: the service would refuse it, has failed or can't be reached. Called
 * before anything is deleted. `text` is the text as the service gets it.
 */
async function findRefusal(chat: Chat, text: string): Promise<HttpError | undefined> {
  try {
    const [{ leftAnswersCount, extraRequestsCount }, price] = await limitWait(
      Promise.all([
        getAnswersCount(),
        priceOf(chat, text),
        // The plan may have ended or changed since the page loaded.
        refetchUser(),
      ]),
    );
    const { user } = userStore.getState();
    const maxLength = user?.maxMessageContextLengthBySubscription || Number.POSITIVE_INFINITY;
    if (text.length > maxLength) {
      const limit = `${translate('features_for_price:max_message_length')}: ${maxLength.toLocaleString('ru-RU')}`;
      return refusalOf('MaximumLengthMessageError', limit);
    }
    if (chat.assistant) {
      if (user?.assistantToken !== 0) return undefined;
      return refusalOf('AssistantNotLeftTokenError', translate('common:amount_tokens', { value: 0 }));
    }
    if (planNeededFor(modelInfoOf(chat.model), user))
      return refusalOf('CanNotChangeGPTModel', translate('common:available_on_higher_subscription'));
    // The service takes the whole price either from the plan or from the bought requests. The latter can only be used
    // with a plan.
    const bought = user?.subscription ? (extraRequestsCount ?? 0) : 0;
    if (leftAnswersCount === undefined || Math.max(leftAnswersCount, bought) >= price) return undefined;
    const message = translate('common:menu_additional_requests_description_paragraph_1');
    return refusalOf('SubscriptionNotLeftAnswerCountError', message);
  } catch (failure) {
    const refusal = toHttpError(failure);
    return refusal.statusCode >= 500 || !isRefusal(refusal) ? refusal : undefined;
  }
}
