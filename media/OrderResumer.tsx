import { useOrderSync } from './keptOrders';
import { pictureRequests } from './studio/pictureRequests';
import { filmOrders } from './video/filmStore';

const syncPictureRequests = async () => (await import('./studio/syncPictureRequests')).syncPictureRequests();
const syncFilmOrders = async () => (await import('./video/orderFilm')).syncFilmOrders();

/** Resumes orders, whatever the chat page shows. The chat list can't do this, because it isn't always rendered. */
export function OrderResumer() {
  useOrderSync(pictureRequests, syncPictureRequests);
  useOrderSync(filmOrders, syncFilmOrders);
  return null;
}
