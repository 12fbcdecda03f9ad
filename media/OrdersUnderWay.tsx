import { useKeptOrders } from './keptOrders';
import { pictureRequests } from './studio/pictureRequests';
import { filmOrders } from './video/filmStore';

const followRequests = async () => (await import('./studio/unfinishedRequests')).followRequests();
const followFilms = async () => (await import('./video/orderFilm')).followFilms();

/** Orders go on whatever the page shows: the list of chats, where they are seen, isn't always drawn. */
export function OrdersUnderWay() {
  useKeptOrders(pictureRequests, followRequests);
  useKeptOrders(filmOrders, followFilms);
  return null;
}
