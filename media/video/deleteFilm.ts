import { HttpError } from '~/foundation/http/httpError';
import { deleteMedia, removeTogether } from '../deleteMedia';
import { type FilmOrder, filmOrders, filmStore } from './filmStore';

/**
 * Deletes a finished film after a few seconds in which the user can undo this. After the deletion, the film and its
 * prompt disappear from the conversation.
 */
export function deleteFilm(order: FilmOrder): void {
  const { id, filmId } = order;
  if (filmId === undefined) return;
  const removeFromConversation = () =>
    removeTogether(() => {
      filmOrders.forget(id);
      // After the last film is deleted, the conversation shows the example film again.
      filmStore.setState({ isCleared: false });
    });
  const isAccepted = deleteMedia({ id: filmId, mediaType: 'video' }, removeFromConversation, {
    // Every failure gets status 500, so that the conversation offers a retry. For some other statuses, it doesn't.
    onFailure: ({ payload }) => filmStore.setState({ failedDeletion: { order, failure: new HttpError(500, payload) } }),
  });
  if (isAccepted) filmStore.setState({ failedDeletion: null });
}
