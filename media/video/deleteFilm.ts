import { HttpError } from '~/foundation/http/httpError';
import { deleteMedia } from '../deleteMedia';
import { type FilmOrder, filmStore } from './filmStore';

/**
 * Deletes a finished film after a few seconds in which the user can undo this. After the deletion, orderFilm.ts removes
 * the film and its prompt from the conversation.
 */
export function deleteFilm(order: FilmOrder): void {
  const { filmId } = order;
  if (filmId === undefined) return;
  const isAccepted = deleteMedia(
    { id: filmId, mediaType: 'video' },
    {
      // Every failure gets status 500, so that the conversation offers a retry. For some other statuses, it doesn't.
      onFailure: ({ payload }) =>
        filmStore.setState({ failedDeletion: { order, failure: new HttpError(500, payload) } }),
    },
  );
  if (isAccepted) filmStore.setState({ failedDeletion: null });
}
