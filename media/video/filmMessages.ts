// Turns film orders into the messages of a conversation: the user's request, then the service's answer.
import { addressOfPhoto } from '~/attachments/keptFiles';
import { authorLabel } from '~/chat/newMessage';
import { translate } from '~/foundation/shell/language';
import { expectedVideoTime } from '~/messages/progress/generationTimes';
import type { ChatMessage } from '~/messages/types';
import { REPEAT_BUTTON } from '../mediaButtons';
import { type FilmOrder, filmOrders, isInProgress, photosToSend } from './filmStore';

function requestMessageOf(order: FilmOrder): ChatMessage {
  const { id, prompt, repeatedId, photos, model, duration, orderedAt, resentAt } = order;
  return {
    id,
    text: repeatedId ? translate('common:repeat') : prompt,
    isAssistant: false,
    label: authorLabel(false),
    imageUrl: photos[0] && !repeatedId ? addressOfPhoto(photos[0]) : undefined,
    isLocal: true,
    awaitedMedia: isInProgress(order)
      ? {
          kind: 'video',
          id,
          progressConfig: expectedVideoTime(model, duration),
          createdAt: new Date(resentAt ?? orderedAt).toISOString(),
        }
      : undefined,
  };
}

function answerMessagesOf(order: FilmOrder): ChatMessage[] {
  const { id, model, film, failure, isWaiting, isLate, isElsewhere } = order;
  if (isInProgress(order)) return [];
  // Tells the user that the gallery will have the film, however late it is finished.
  const text = isLate ? translate('common:media_remain_in_gallery') : '';
  const answer = { id: `${id} answer`, text, isAssistant: true, label: translate('chat:bot_name'), isLocal: isLate };
  const isLeftToUser = isWaiting || (isLate && !isElsewhere);
  const canRepeat = film || (isLeftToUser && photosToSend(order).every(addressOfPhoto));
  const chatModel = film?.videoGenerationType ?? model;
  return [{ ...answer, ...film, chatModel, error: failure, mediaButtons: canRepeat ? [REPEAT_BUTTON] : [] }];
}

/** Caches the messages of each order, because a message is rendered again whenever its object is a new one. */
const messages = new WeakMap<FilmOrder, ChatMessage[]>();

/**
 * Returns the messages that show an order in the video tab. While the order is in progress, there is only the request.
 * After that, an answer follows: the film, an error, or a note that the film is late.
 */
export function messagesOfOrder(order: FilmOrder): ChatMessage[] {
  const known = messages.get(order);
  if (known) return known;
  const made = [requestMessageOf(order), ...answerMessagesOf(order)];
  messages.set(order, made);
  return made;
}

/** Returns the order that an answer belongs to. */
export const orderOfAnswer = ({ id }: ChatMessage): FilmOrder | undefined =>
  filmOrders.find(id.replace(/ answer$/, ''));
