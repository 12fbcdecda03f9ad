// The films that were ordered in the video tab. The chat page reads from it too, so it brings no other code along.
import { create } from 'zustand';
import { storageKeys } from '~/foundation/config/storageKeys';
import type { HttpError } from '~/foundation/http/httpError';
import { localStore } from '~/foundation/native/storage';
import { userStore } from '~/foundation/shell/user';

/** The words of the next film stand among those of the chats. */
export const FILM_DRAFT_KEY = 'film';

export interface Film {
  videoUrl: string;
  previewUrl?: string;
}

export interface FilmOrder {
  id: string;
  /** Other users of this browser have films of their own. */
  userId: number;
  /** What is to happen in the film. */
  prompt: string;
  /** Says in the conversation what was asked for, where that is not the prompt. */
  wording?: string;
  /** The address of the picture that is brought to life. */
  picture?: string;
  model: string;
  /** In seconds, as the service spells it. */
  duration: string;
  /** Milliseconds since the epoch. */
  orderedAt: number;
  /** Known once the service has answered the order. */
  filmId?: number;
  /** One of these ends the order. */
  film?: Film;
  failure?: HttpError;
}

interface FilmState {
  orders: readonly FilmOrder[];
  /** Chosen for the next film; nothing means the user's usual one. */
  model: string | null;
  /** A picture that lies on the service and waits for words. */
  picture: string | null;
  isOpen: boolean;
  /** A film was finished while the tab was closed. */
  hasUnread: boolean;
}

const EMPTY: FilmState = { orders: [], model: null, picture: null, isOpen: false, hasUnread: false };

export const filmStore = create<FilmState>(() => EMPTY);

export const isUnfinished = ({ film, failure }: FilmOrder): boolean => !film && !failure;

const storageKeyOf = (id: string) => storageKeys.UNFINISHED_FILM_PREFIX + id;

/** A film is paid for when it is ordered: no reload may cost it. Each has a place of its own, for other windows too. */
function remember(order: FilmOrder): void {
  if (!isUnfinished(order)) {
    localStore.removeItem(storageKeyOf(order.id));
    return;
  }
  // A picture of the page's own is gone with the page.
  const picture = order.picture?.startsWith('blob:') ? undefined : order.picture;
  localStore.setItem(storageKeyOf(order.id), JSON.stringify({ ...order, picture }));
}

/** What earlier visits of this user have left unfinished. */
export function readUnfinishedOrders(): FilmOrder[] {
  const userId = userStore.getState().user?.id;
  return localStore
    .keys()
    .filter((key) => key.startsWith(storageKeys.UNFINISHED_FILM_PREFIX))
    .map((key) => localStore.readJson(key) as FilmOrder | null)
    .filter((order) => order !== null)
    .filter((order) => order.userId === userId)
    .sort((one, other) => one.orderedAt - other.orderedAt);
}

export function openFilms(): () => void {
  filmStore.setState({ isOpen: true, hasUnread: false });
  return () => filmStore.setState({ isOpen: false });
}

export function addOrder(order: FilmOrder): void {
  remember(order);
  filmStore.setState(({ orders }) => ({ orders: [...orders, order] }));
}

export function updateOrder(id: string, changes: Partial<FilmOrder>): void {
  const orders = filmStore.getState().orders.map((order) => (order.id === id ? { ...order, ...changes } : order));
  filmStore.setState({ orders });
  orders.filter((order) => order.id === id).forEach(remember);
}

/** One that is still being made is followed no longer, here and after a reload. */
export function removeOrder(id: string): void {
  localStore.removeItem(storageKeyOf(id));
  filmStore.setState(({ orders }) => ({ orders: orders.filter((order) => order.id !== id) }));
}

/** Those that are still being made stay: they are paid for. */
export const clearFilms = (): void => filmStore.setState(({ orders }) => ({ orders: orders.filter(isUnfinished) }));
