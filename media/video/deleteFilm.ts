import { deleteMedia } from '../deleteMedia';
import { type FilmOrder, filmStore, removeOrder } from './filmStore';

/** Deletes a finished film with its request. */
export function deleteFilm(order: FilmOrder): void {
  const { id, filmId } = order;
  if (filmId === undefined) return;
  filmStore.setState({ failedDeletion: null });
  deleteMedia({ id: filmId, mediaType: 'video' }, () => removeOrder(id), {
    onFailure: (failure) => filmStore.setState({ failedDeletion: { order, failure } }),
  });
}
