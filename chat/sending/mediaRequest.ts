// A message may turn out to ask for a picture or a film. The service then refuses it, with the description as its text.
import { errorMessageOf, errorTypeOf, HttpError } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { openChat } from '../chatAddress';
import type { ChatTab } from '../chatTab';

const MEDIA_REQUESTS = new Set(['ImageIntentError', 'VideoIntentError']);

/** True when a neighbour of the chat has taken the request: then there is nothing left to show in the chat. */
export type HandOver = (chatKey: string, refusal: HttpError) => boolean;

/** Hands requests to the tabs. The user follows, unless another chat has been opened meanwhile. */
export function handOverTo(tabs: readonly ChatTab[], isOnScreen: (chatKey: string) => boolean): HandOver {
  return (chatKey, refusal) => {
    const tab = tabs.find(({ requestType }) => requestType === errorTypeOf(refusal));
    if (!tab) return false;
    tab.takeRequest(errorMessageOf(refusal) ?? '');
    if (isOnScreen(chatKey)) openChat({ chatId: tab.id });
    return true;
  };
}

/** The refusal for the user, who has no use for his own description. */
export function refusalInWords(refusal: HttpError): HttpError {
  const type = errorTypeOf(refusal) ?? '';
  if (!MEDIA_REQUESTS.has(type)) return refusal;
  return new HttpError(refusal.statusCode, { type, message: translate('common:unknown_error_repeat') });
}
