import { deleteMedia } from '../deleteMedia';
import { type FilmOrder, removeOrder } from './filmStore';

/** Deletes a finished film with its request. */
export function deleteFilm({ id, filmId }: FilmOrder): void {
  if (filmId !== undefined) deleteMedia({ id: filmId, mediaType: 'video' }, () => removeOrder(id));
}
