// A message may turn out to ask for a picture or a film. The service then refuses it, with the description as its text.

import { maxPicturesOf } from '~/attachments/attachmentRules';
import type { Attachments } from '~/attachments/attachments';
import { photoIdsOf } from '~/attachments/keptFiles';
import { errorMessageOf, errorTypeOf, HttpError } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { openChat } from '../chatAddress';
import type { ChatTab } from '../chatTab';
import type { QuestionWithAttachments } from '../types';

const MEDIA_REQUESTS = new Set(['ImageIntentError', 'VideoIntentError']);

/**
 * When a neighbour of the chat has taken the request there is nothing left to show in the chat. Returns what could not go
 * along.
 */
export type HandOver = (
  chatKey: string,
  refusal: HttpError,
  asked: Omit<QuestionWithAttachments, 'id'>,
) => Promise<Attachments | undefined>;

/** Hands requests to the tabs. The user follows, unless another chat has been opened meanwhile. */
export function createHandOver(tabs: readonly ChatTab[], isOnScreen: (chatKey: string) => boolean): HandOver {
  return async (chatKey, refusal, { text, attachments: { pictures, document } }) => {
    const tab = tabs.find(({ requestType }) => requestType === errorTypeOf(refusal));
    if (!tab) return undefined;
    const count = maxPicturesOf(tab.kind);
    const taking = tab.takeRequest(errorMessageOf(refusal) || text, photoIdsOf(pictures.slice(0, count)));
    if (isOnScreen(chatKey)) openChat({ chatId: tab.id });
    await taking;
    return { pictures: pictures.slice(count), document };
  };
}

/** The refusal for the user, who has no use for his own description. */
export function toReadableFailure(refusal: HttpError): HttpError {
  const type = errorTypeOf(refusal) ?? '';
  if (!MEDIA_REQUESTS.has(type)) return refusal;
  return new HttpError(refusal.statusCode, { type, message: translate('common:unknown_error_repeat') });
}
