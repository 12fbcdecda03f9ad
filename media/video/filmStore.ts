// The films that were ordered in the video tab. The chat page reads from it too, so it brings no other code along.
import { create } from 'zustand';
import { storageKeys } from '~/foundation/config/storageKeys';
import { HttpError } from '~/foundation/http/httpError';
import { onNewDefaultModel } from '~/models/defaultModel';
import { createOrderStore, type KeptOrder } from '../keptOrders';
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

export interface FilmOrder extends KeptOrder, FilmRequest, VideoOrder {
  /** Of the film that is made once more. */
  repeatedId?: number;
  orderedAt: number;
  /** When it was last sent again, from where it stands. */
  resentAt?: number;
  /** Since when an earlier page has looked for it. */
  soughtAt?: number;
  /** The newest film before this one. Without it the order has not gone out yet. */
  newestId?: number;
  /** Known once the service has answered the order. */
  filmId?: number;
  /** Its answer got lost, and the service should have taken it: it is looked for on, and its user may order it anew. */
  isLate?: boolean;
  /** One of these ends the order. */
  film?: Film;
  failure?: HttpError;
  /** Nothing came of the request, and the composer was taken: it waits here to be sent again. */
  isWaiting?: boolean;
}

interface FilmState {
  /** Chosen for the next film; nothing means the user's usual one. */
  model: string | null;
  isOpen: boolean;
  /** A film was finished while the tab was closed. */
  hasUnread: boolean;
  /** The film that could not be deleted last, and why. */
  failedDeletion: { order: FilmOrder; failure: HttpError } | null;
}

const EMPTY: FilmState = {
  model: null,
  isOpen: false,
  hasUnread: false,
  failedDeletion: null,
};

export const filmStore = create<FilmState>(() => EMPTY);

onNewDefaultModel('video', () => filmStore.setState({ model: null }));

export const isUnfinished = ({ film, failure }: FilmOrder): boolean => !film && !failure;

export const isInProgress = (order: FilmOrder): boolean => isUnfinished(order) && !order.isLate;

/** The service has those of a film that is made once more. */
export const photosToSend = ({ repeatedId, photos }: FilmOrder): readonly string[] => (repeatedId ? [] : photos);

function revive({ failure, ...stored }: Partial<FilmOrder>): FilmOrder | undefined {
  const { prompt, model, photos } = stored;
  if (typeof prompt !== 'string' || typeof model !== 'string' || !Array.isArray(photos)) return undefined;
  const revived = failure && new HttpError(failure.statusCode, failure.payload, failure.isAnswered);
  return { ...(stored as FilmOrder), failure: revived };
}

export const filmOrders = createOrderStore<FilmOrder>({
  prefix: storageKeys.UNFINISHED_FILM_PREFIX,
  revive,
  isUnderWay: isUnfinished,
  isKept: (order) => isUnfinished(order) || Boolean(order.isWaiting),
});

export function markVideoTabOpen(): () => void {
  filmStore.setState({ isOpen: true, hasUnread: false });
  return () => filmStore.setState({ isOpen: false });
}

/** Those that are still being made stay: they are paid for. So do those for which another window waits. */
export function clearFilmConversation(): void {
  for (const order of filmOrders.store.getState().orders)
    if (!isInProgress(order) && !order.isElsewhere) filmOrders.forget(order.id);
}
