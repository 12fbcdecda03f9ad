// The pictures that the user has ordered in the studio and doesn't have yet. The chat page loads this file, too, so it
// imports little.
import type { ImageEditMode } from '~/foundation/api/fileApi';
import type { UserSettings } from '~/foundation/api/types';
import { storageKeys } from '~/foundation/config/storageKeys';
import type { ProgressConfig } from '~/messages/progress/generationTimes';
import type { MergeType } from '../imageModelRules';
import { createOrderStore, type KeptOrder } from '../orders/keptOrders';
import type { OrderFingerprint } from '../orders/placeOrder';
import type { GenerationMode } from './composer/generationModes';

/**
 * How the service makes an ordered picture: from a text, from photos, or by a button of a finished picture. This is the
 * `task` of a `PictureOrder`, which also contains the text. The photos are in `PictureRequest`. Stored in local storage
 * with the order, so fields and values must keep their names.
 */
export type PictureTask =
  | { kind: 'create'; model: string; isImprovedPrompt: boolean; from?: number }
  | { kind: 'edit'; mode: ImageEditMode; version?: string }
  | { kind: 'merge'; type: MergeType; from?: number }
  /** A face swap or a try-on, made of exactly two photos. With `isReversed`, the last photo is sent first. */
  | { kind: 'fit'; type: MergeType; isReversed: boolean; from?: number }
  /** A button of a finished picture. `sourceMaker` is the model of that picture, which makes the new one, too. */
  | { kind: 'button'; buttonType: string; buttonMessageId: string | number; sourceMaker?: string };

/**
 * The order for one picture. Stored in local storage as part of `PictureRequest`, so the fields must keep their names.
 */
export interface PictureOrder {
  /** Also the id of the card that shows the order in the studio. */
  id: string;
  task: PictureTask;
  /** The text on its card. */
  title: string;
  progressConfig?: ProgressConfig;
  aspectRatio?: string;
  /** The aspect ratio of its card, if `aspectRatio` is unknown. */
  cardRatio?: string;
  prompt: string;
  /** The model's name, shown with the finished picture if the service's response doesn't name the model. */
  maker?: string;
  /** Identifies the order's entry in the gallery. An order without this field hasn't been sent yet. */
  trace?: OrderFingerprint;
  /** "refused": the service has rejected the order. "lost": the order has failed in another way, or was never sent. */
  end?: 'made' | 'refused' | 'lost';
  /** Why there is no picture, if that is known. */
  reason?: string;
  /**
   * True if the response was lost and the picture should be finished by now. The search for the picture goes on, but
   * the order no longer counts as in progress, so the user can order other pictures.
   */
  isLate?: boolean;
  /**
   * The fingerprint of the late order that this order replaces. If this order fails, the client searches for the late
   * order's picture again.
   */
  replaced?: OrderFingerprint;
}

/** The aspect ratio of an ordered picture, such as "16:9". "auto" leaves the choice to the model. */
export type ImageAspectRatio = NonNullable<UserSettings['imageAspectRatio']>;

/**
 * What the composer contained, so that the request can return there. Stored in local storage as part of
 * `PictureRequest`, so the fields must keep their names.
 */
export interface RequestDraft {
  text: string;
  /** The text that stayed in the composer, because the request didn't use it. A face swap, for example, uses none. */
  textLeft: string;
  photoIds: readonly string[];
  mode: GenerationMode | null;
  shape?: ImageAspectRatio;
  /** The models that were chosen in the composer. */
  models?: readonly string[];
}

/**
 * What the user has ordered with one click: one order for each picture. Each order is sent to the service separately.
 * Stored in local storage, so the fields must keep their names.
 */
export interface PictureRequest extends KeptOrder {
  orders: readonly PictureOrder[];
  /** A request that began with a picture's button has no draft. */
  draft?: RequestDraft;
  /** The request has failed or was never sent, and waits for the user to repeat or dismiss it. */
  isWaiting?: boolean;
}

const isOpen = ({ end }: PictureOrder): boolean => end === undefined;

/** Returns the orders that can still bring a picture. */
export const openOrdersOf = (requests: readonly PictureRequest[]): PictureOrder[] =>
  requests.flatMap(({ orders }) => orders.filter(isOpen));

/**
 * Returns the orders that can still bring a picture, except late ones: those whose response was lost and whose picture
 * is overdue.
 */
export const ordersInProgress = (requests: readonly PictureRequest[]): PictureOrder[] =>
  openOrdersOf(requests).filter(({ isLate }) => !isLate);

/**
 * Returns the request with only some of its orders. If each order has its own model, the draft loses the models of the
 * removed orders, too.
 */
export function filterRequestOrders(
  request: PictureRequest,
  isIncluded: (order: PictureOrder) => boolean,
): PictureRequest {
  const { draft, orders } = request;
  const { models = [] } = draft ?? {};
  const ofOrders = (_: string, index: number) => isIncluded(orders[index] as PictureOrder);
  const remainingModels = models.length > 1 ? models.filter(ofOrders) : models;
  return {
    ...request,
    orders: orders.filter(isIncluded),
    draft: draft && { ...draft, models: draft.models && remainingModels },
  };
}

/**
 * Returns the request with only those orders that the user can repeat: the late and the lost ones. Refused orders are
 * included only if none of the request's pictures was made or is in progress.
 */
export function missingPartOf(request: PictureRequest): PictureRequest {
  const isInVain = request.orders.every(({ end, isLate }) => isLate || end === 'refused' || end === 'lost');
  return filterRequestOrders(request, ({ end, isLate }) => isInVain || isLate || end === 'lost');
}

/** The store of all requests for pictures that are unfinished or wait for the user. */
export const pictureRequests = createOrderStore<PictureRequest>({
  prefix: storageKeys.UNFINISHED_PICTURE_PREFIX,
  revive: (stored) => (Array.isArray(stored.orders) ? (stored as PictureRequest) : undefined),
  isUnderWay: ({ orders }) => orders.some(isOpen),
});

/** Returns the orders in progress for which this browser tab is responsible. */
export const ordersInProgressOfThisBrowserTab = (): PictureOrder[] =>
  ordersInProgress(pictureRequests.store.getState().orders.filter(({ isElsewhere }) => !isElsewhere));
