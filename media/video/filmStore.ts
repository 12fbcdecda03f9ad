// The films that were ordered in the video tab. The chat page reads from it too, so it brings no other code along.
import { create } from 'zustand';
import { VIDEO_CHAT_ID } from '~/foundation/config/appConstants';
import { storageKeys } from '~/foundation/config/storageKeys';
import type { HttpError } from '~/foundation/http/httpError';
import { localStore, sessionStore } from '~/foundation/native/storage';
import { userStore } from '~/foundation/shell/user';

/** The words of the next film stand among those of the chats, and outlive the page as they do. */
export const FILM_DRAFT_KEY = String(VIDEO_CHAT_ID);

export interface Film {
  videoUrl: string;
  previewUrl?: string;
}

export interface FilmOrder {
  id: string;
  /** Other users of this browser have films of their own. */
  userId: number;
  /** The window that looks after it. */
  windowId: string;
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
  /** The newest film before this one. Without it the order has not gone out yet. */
  newestId?: number;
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
  /** The film that could not be deleted last, and why. */
  failedDeletion: { order: FilmOrder; failure: HttpError } | null;
}

const EMPTY: FilmState = {
  orders: [],
  model: null,
  picture: null,
  isOpen: false,
  hasUnread: false,
  failedDeletion: null,
};

export const filmStore = create<FilmState>(() => EMPTY);

const PICTURE_KEY = `${storageKeys.VIDEO_WISH_PREFIX}picture`;

/** The words about it outlive the page, so it does too. */
export function keepPicture(): () => void {
  const kept = sessionStore.getItem(PICTURE_KEY);
  if (kept && !filmStore.getState().picture) filmStore.setState({ picture: kept });
  return filmStore.subscribe(({ picture }, before) => {
    if (picture === before.picture) return;
    if (picture) sessionStore.setItem(PICTURE_KEY, picture);
    else sessionStore.removeItem(PICTURE_KEY);
  });
}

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

const isOrder = (stored: unknown): stored is FilmOrder => {
  const { id, userId, prompt, model } = (stored ?? {}) as Partial<FilmOrder>;
  return [id, prompt, model].every((text) => typeof text === 'string') && typeof userId === 'number';
};

/** What this user has left unfinished in earlier visits and in other windows. */
export function readUnfinishedOrders(): FilmOrder[] {
  const userId = userStore.getState().user?.id;
  const orders: FilmOrder[] = [];
  for (const key of localStore.keys().filter((name) => name.startsWith(storageKeys.UNFINISHED_FILM_PREFIX))) {
    const stored = localStore.readJson(key);
    if (!isOrder(stored)) localStore.removeItem(key);
    else if (stored.userId === userId) orders.push(stored);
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
export const clearFilms = (): void => filmStore.setState(({ orders }) => ({ orders: orders.filter(isUnfinished) }));
