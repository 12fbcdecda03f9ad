// The films that the user has ordered, and the state of the video tab. The chat page loads this file, too, so it
// imports little.
import { create } from 'zustand';
import { storageKeys } from '~/foundation/config/storageKeys';
import { HttpError } from '~/foundation/http/httpError';
import { userStore } from '~/foundation/shell/user';
import { defaultModelOf, onNewDefaultModel } from '~/models/defaultModel';
import { createOrderStore, type KeptOrder } from '../orders/keptOrders';
import type { VideoOrder } from '../videoApi';

/** The key of the next film's draft. filmDraft.ts keeps its text, photos and model together. */
export const FILM_DRAFT_KEY = 'film';

/** A finished film, as the service describes it. */
export interface Film {
  videoUrl: string;
  previewUrl?: string;
  /** The model that has made it. */
  videoGenerationType?: string;
}

/**
 * What the user asks for. All of it is ordered together, and returns to the composer together or not at all. Stored in
 * local storage as part of `FilmOrder`, so the fields must keep their names.
 */
export interface FilmInput {
  /** Says what happens in the film. */
  prompt: string;
  /** The ids of the photos. The film begins with the first one and ends with the second. */
  photos: readonly string[];
  /** Null stands for the user's default model. */
  chosenModel: string | null;
}

/** An order for a film, and its result. Stored in local storage, so the fields must keep their names. */
export interface FilmOrder extends KeptOrder, FilmInput, VideoOrder {
  /** The id of the finished film that this order makes once more. */
  repeatedId?: number;
  orderedAt: number;
  /**
   * When the order was last sent again. `orderedAt` stays, because it decides the order's place in the conversation.
   */
  resentAt?: number;
  /**
   * When the client began to search the gallery for the film. Only set for a resumed order, for example after a reload.
   */
  soughtAt?: number;
  /** The id of the newest film before this order. An order without this field hasn't been sent yet. */
  newestId?: number;
  /** Known once the service has accepted the order. */
  filmId?: number;
  /**
   * The response to the order was lost, and after a minute, the gallery still has no entry for the film. The client
   * goes on searching the gallery, and the user can order the film again.
   */
  isLate?: boolean;
  /** An order ends when it has either a `film` or a `failure`. */
  film?: Film;
  failure?: HttpError;
  /**
   * The order has failed and couldn't return to the composer, for example because that was in use. The order waits
   * until the user sends it again.
   */
  isWaiting?: boolean;
}

interface FilmState {
  /** The model chosen for the next film. Null stands for the user's default model. */
  model: string | null;
  isOpen: boolean;
  /** A film was finished, or is late, while the video tab was closed. */
  hasUnread: boolean;
  /**
   * The user has cleared the conversation. The example film then stays away until a film is deleted or the page is
   * loaded again.
   */
  isCleared: boolean;
  /** The last film that couldn't be deleted, and the reason. */
  failedDeletion: { order: FilmOrder; failure: HttpError } | null;
}

const EMPTY: FilmState = {
  model: null,
  isOpen: false,
  hasUnread: false,
  isCleared: false,
  failedDeletion: null,
};

/** The state of the video tab, such as the model for the next film. `filmOrders` contains the films. */
export const filmStore = create<FilmState>(() => EMPTY);

/**
 * The default model that the user has just set in the film tab, and the chosen model that it replaces there. Undefined
 * while no default model is being saved.
 */
let unsavedDefault: { model: string; replaced: string | null } | undefined;

/**
 * Uses a new default model for the next film at once. `saving` resolves with whether the service has saved the model. If
 * not, the film tab has its old model again. A model that the user chooses meanwhile stays in both cases.
 */
export async function applyNewDefault(model: string, saving: Promise<boolean>): Promise<void> {
  const chosen = filmStore.getState().model;
  const own = { model, replaced: chosen === unsavedDefault?.model ? unsavedDefault.replaced : chosen };
  unsavedDefault = own;
  filmStore.setState({ model });
  const isSaved = await saving;
  if (unsavedDefault !== own) return;
  unsavedDefault = undefined;
  if (!isSaved && filmStore.getState().model === model) filmStore.setState({ model: own.replaced });
}

onNewDefaultModel('video', () => {
  const isChosen = filmStore.getState().model === defaultModelOf(userStore.getState().user, 'video');
  if (isChosen || !unsavedDefault) filmStore.setState({ model: null });
});

/** Tells whether an order has neither a film nor a failure yet. */
export const isUnfinished = ({ film, failure }: FilmOrder): boolean => !film && !failure;

/**
 * Tells whether an order has neither a film nor a failure yet. Returns false for late orders (`isLate`): the response
 * was lost and the gallery still has no film for the order, so nobody knows whether the film is being made.
 */
export const isInProgress = (order: FilmOrder): boolean => isUnfinished(order) && !order.isLate;

/** Returns the photos to send. A film that is made once more needs none, because the service already has them. */
export const photosToSend = ({ repeatedId, photos }: FilmOrder): readonly string[] => (repeatedId ? [] : photos);

function revive({ failure, ...stored }: Partial<FilmOrder>): FilmOrder | undefined {
  const { prompt, model, photos } = stored;
  if (typeof prompt !== 'string' || typeof model !== 'string' || !Array.isArray(photos)) return undefined;
  const revived = failure && new HttpError(failure.statusCode, failure.payload, failure.isAnswered);
  return { ...(stored as FilmOrder), failure: revived };
}

/** The store of the film orders that the video tab shows. */
export const filmOrders = createOrderStore<FilmOrder>({
  prefix: storageKeys.UNFINISHED_FILM_PREFIX,
  revive,
  isUnderWay: isUnfinished,
  isKept: (order) => isUnfinished(order) || Boolean(order.isWaiting),
});

/** Marks the video tab as open. Call this when it opens. The returned function marks the tab as closed. */
export function markVideoTabOpen(): () => void {
  filmStore.setState({ isOpen: true, hasUnread: false });
  return () => filmStore.setState({ isOpen: false });
}

/**
 * Removes the orders that have ended or are late (`isLate`). Films in progress stay, because the user has paid for
 * them. Orders of other browser tabs stay, too.
 */
export function clearFilmConversation(): void {
  const { orders } = filmOrders.store.getState();
  if (orders.length > 0) filmStore.setState({ isCleared: true });
  for (const order of orders) if (!isInProgress(order) && !order.isElsewhere) filmOrders.forget(order.id);
}
