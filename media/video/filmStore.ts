// The films that were ordered in the video tab. The chat page reads from it too, so it brings no other code along.
import { create } from 'zustand';
import { storageKeys } from '~/foundation/config/storageKeys';
import { HttpError } from '~/foundation/http/httpError';
import { localStore } from '~/foundation/native/storage';
import { userStore } from '~/foundation/shell/user';
import type { VideoOrder } from '../videoApi';

/** The words of the next film and what is attached to them: filmDraft.ts keeps them together. */
export const FILM_DRAFT_KEY = 'film';

export interface Film {
  videoUrl: string;
  previewUrl?: string;
}

/** What the user asks for. It is one thing: it is sent as a whole, and comes back as a whole or not at all. */
export interface FilmRequest {
  /** What is to happen in the film. */
  prompt: string;
  /** By their ids: the first begins the film, the second ends it. */
  photos: readonly string[];
  /** Null stands for the user's usual one. */
  chosenModel: string | null;
}

export interface FilmOrder extends FilmRequest, VideoOrder {
  id: string;
  /** Other users of this browser have films of their own. */
  userId: number;
  /** The window that looks after it. */
  windowId: string;
  /** Of the film that is made once more. */
  repeatedId?: number;
  /** Milliseconds since the epoch. */
  orderedAt: number;
  /** The newest film before this one. Without it the order has not gone out yet. */
  newestId?: number;
  /** Known once the service has answered the order. */
  filmId?: number;
  /** One of these ends the order. */
  film?: Film;
  failure?: HttpError;
  /** Nothing came of the request, and the composer was taken: it waits here to be sent again. */
  isWaiting?: boolean;
}

interface FilmState {
  orders: readonly FilmOrder[];
  /** Chosen for the next film; nothing means the user's usual one. */
  model: string | null;
  isOpen: boolean;
  /** A film was finished while the tab was closed. */
  hasUnread: boolean;
  /** The film that could not be deleted last, and why. */
  failedDeletion: { order: FilmOrder; failure: HttpError } | null;
}

const EMPTY: FilmState = {
  orders: [],
  model: null,
  isOpen: false,
  hasUnread: false,
  failedDeletion: null,
};

export const filmStore = create<FilmState>(() => EMPTY);

export const isUnfinished = ({ film, failure }: FilmOrder): boolean => !film && !failure;

const storageKeyOf = (id: string) => storageKeys.UNFINISHED_FILM_PREFIX + id;

/** A film is paid for when it is ordered: no reload may cost it. Each has a place of its own, for other windows too. */
function remember(order: FilmOrder): void {
  if (isUnfinished(order) || order.isWaiting) localStore.setItem(storageKeyOf(order.id), JSON.stringify(order));
  else localStore.removeItem(storageKeyOf(order.id));
}

const isOrder = (stored: unknown): stored is FilmOrder => {
  const { id, userId, prompt, model } = (stored ?? {}) as Partial<FilmOrder>;
  return [id, prompt, model].every((text) => typeof text === 'string') && typeof userId === 'number';
};

/** What was stored is plain data, and may come from an earlier version. */
const revive = ({ failure, picture, ...order }: FilmOrder & { picture?: string }): FilmOrder => ({
  ...order,
  photos: order.photos?.length || !picture ? (order.photos ?? []) : [picture],
  failure: failure && new HttpError(failure.statusCode, failure.payload, failure.isAnswered),
});

/** What this user has left unfinished in earlier visits and in other windows. */
export function readUnfinishedOrders(): FilmOrder[] {
  const userId = userStore.getState().user?.id;
  const orders: FilmOrder[] = [];
  for (const key of localStore.keys().filter((name) => name.startsWith(storageKeys.UNFINISHED_FILM_PREFIX))) {
    const stored = localStore.readJson(key);
    if (!isOrder(stored)) localStore.removeItem(key);
    else if (stored.userId === userId) orders.push(revive(stored));
  }
  return orders.sort((one, other) => one.orderedAt - other.orderedAt);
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
export function clearFilms(): void {
  for (const order of filmStore.getState().orders) if (!isUnfinished(order)) removeOrder(order.id);
}
