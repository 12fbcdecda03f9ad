import { useOrderSync } from '../orders/keptOrders';
import { pictureRequests } from '../studio/pictureRequests';
import { filmOrders } from '../video/filmStore';

const syncPictureRequests = async () => (await import('../studio/syncPictureRequests')).syncPictureRequests();
const syncFilmOrders = async () => (await import('../video/orderFilm')).syncFilmOrders();

/**
 * Resumes unfinished orders for pictures and films, whatever the chat page shows. The chat list can't do this, because
 * the page doesn't always render it.
 */
export function OrderResumer() {
  useOrderSync(pictureRequests, syncPictureRequests);
  useOrderSync(filmOrders, syncFilmOrders);
  return null;
}
