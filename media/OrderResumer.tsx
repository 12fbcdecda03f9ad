import { useOrderSync } from './keptOrders';
import { pictureRequests } from './studio/pictureRequests';
import { filmOrders } from './video/filmStore';

const syncPictureRequests = async () => (await import('./studio/syncPictureRequests')).syncPictureRequests();
const syncFilmOrders = async () => (await import('./video/orderFilm')).syncFilmOrders();

/** Orders go on whatever the page shows: the list of chats, where they are seen, isn't always drawn. */
export function OrderResumer() {
  useOrderSync(pictureRequests, syncPictureRequests);
  useOrderSync(filmOrders, syncFilmOrders);
  return null;
}
