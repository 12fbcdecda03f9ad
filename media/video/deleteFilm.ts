import { HttpError } from '~/foundation/http/httpError';
import { deleteMedia } from '../deleteMedia';
import { type FilmOrder, filmOrders, filmStore } from './filmStore';

/** Deletes a finished film together with its request. */
export function deleteFilm(order: FilmOrder): void {
  const { id, filmId } = order;
  if (filmId === undefined) return;
  filmStore.setState({ failedDeletion: null });
  deleteMedia({ id: filmId, mediaType: 'video' }, () => filmOrders.forget(id), {
    // Every failure gets status 500, because the conversation offers no retry for some other statuses.
    onFailure: ({ payload }) => filmStore.setState({ failedDeletion: { order, failure: new HttpError(500, payload) } }),
  });
}
