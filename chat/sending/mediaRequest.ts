// Handles chat messages that ask for a picture or a film. The service refuses such a message with an error. The text of
// this error describes the picture or film that the user wants.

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
 * Hands a refused question over to the tab that makes pictures or films. Resolves with the attachments that the tab
 * can't take, or with undefined if no tab takes the question. After a handover, the chat shows no error.
 */
export type HandOver = (
  chatKey: string,
  refusal: HttpError,
  asked: Omit<QuestionWithAttachments, 'id'>,
) => Promise<Attachments | undefined>;

/**
 * Creates the function that hands a refused question over to the tab for pictures or to the tab for films. The function
 * also opens that tab, unless the user has opened another chat meanwhile.
 */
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

/**
 * Returns the error to show in the chat. If the service refused a question because it asks for a picture or film, this
 * is a general error, because the service's own text only describes the picture or film.
 */
export function toReadableFailure(refusal: HttpError): HttpError {
  const type = errorTypeOf(refusal) ?? '';
  if (!MEDIA_REQUESTS.has(type)) return refusal;
  return new HttpError(refusal.statusCode, { type, message: translate('common:unknown_error_repeat') });
}
