import { HttpError } from '~/foundation/http/httpError';
import { deleteMedia } from '../deleteMedia';
import { type FilmOrder, filmOrders, filmStore } from './filmStore';

/** Deletes a finished film with its request. */
export function deleteFilm(order: FilmOrder): void {
  const { id, filmId } = order;
  if (filmId === undefined) return;
  filmStore.setState({ failedDeletion: null });
  deleteMedia({ id: filmId, mediaType: 'video' }, () => filmOrders.forget(id), {
    // Whatever was in the way, deleting can be tried again: the conversation offers that after any 500.
    onFailure: ({ payload }) => filmStore.setState({ failedDeletion: { order, failure: new HttpError(500, payload) } }),
  });
}
