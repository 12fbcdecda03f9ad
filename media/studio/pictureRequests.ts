// What the user has asked the studio for and doesn't have yet. The chat page reads from here too, so it brings no other
// code along.
import type { ImageEditMode } from '~/foundation/api/fileApi';
import type { UserSettings } from '~/foundation/api/types';
import { storageKeys } from '~/foundation/config/storageKeys';
import type { ProgressConfig } from '~/messages/progress/generationTimes';
import type { MergeType } from '../imageModelRules';
import { createOrderStore, type KeptOrder } from '../keptOrders';
import type { OrderFingerprint } from '../placeOrder';
import type { GenerationMode } from './composer/generationModes';

/** What the service is asked to do. The words are the order's, the photos the request's. */
export type PictureTask =
  | { kind: 'create'; model: string; isImprovedPrompt: boolean; from?: number }
  | { kind: 'edit'; mode: ImageEditMode; version?: string }
  | { kind: 'merge'; type: MergeType; from?: number }
  /** The last photo goes first. */
  | { kind: 'fit'; type: MergeType; isReversed: boolean }
  /** What it makes is by the maker of its own picture, where the service has named that. */
  | { kind: 'button'; buttonType: string; buttonMessageId: string | number; sourceMaker?: string };

/** One picture. */
export interface PictureOrder {
  /** That of its card, too. */
  id: string;
  task: PictureTask;
  /** The text on its card. */
  title: string;
  progressConfig?: ProgressConfig;
  aspectRatio?: string;
  prompt: string;
  /** Where the answer doesn't name what made the picture, this does, or else the title. */
  maker?: string;
  /** By what the picture can be found. Without it the order has not gone out yet. */
  trace?: OrderFingerprint;
  /** Lost: it never reached the service, or nothing came of it. */
  end?: 'made' | 'refused' | 'lost';
  /** Why there is no picture, where the service has said it. */
  reason?: string;
  /** Its answer got lost, and the picture should be there. It is looked for on, and holds nothing up. */
  isLate?: boolean;
  /** That of the late order whose place this one takes. */
  replaced?: OrderFingerprint;
}

/** "auto" leaves it to the model. */
export type ImageAspectRatio = NonNullable<UserSettings['imageAspectRatio']>;

/** All that the composer held, so that it can hold it again. */
export interface RequestDraft {
  text: string;
  /** Words that the request didn't take with it. */
  textLeft: string;
  photoIds: readonly string[];
  mode: GenerationMode | null;
  shape?: ImageAspectRatio;
  /** Those chosen in the composer. */
  models?: readonly string[];
}

export interface PictureRequest extends KeptOrder {
  orders: readonly PictureOrder[];
  /** Pressed buttons have none. */
  draft?: RequestDraft;
  /** Nothing came of it. It waits for the user to repeat it or to let it go. */
  isWaiting?: boolean;
}

const isOpen = ({ end }: PictureOrder): boolean => end === undefined;

/** Whatever may still come. */
export const openOrdersOf = (requests: readonly PictureRequest[]): PictureOrder[] =>
  requests.flatMap(({ orders }) => orders.filter(isOpen));

export const ordersInProgress = (requests: readonly PictureRequest[]): PictureOrder[] =>
  openOrdersOf(requests).filter(({ isLate }) => !isLate);

/** With those of the chosen models that are to make them. */
export function filterRequestOrders(
  request: PictureRequest,
  isIncluded: (order: PictureOrder) => boolean,
): PictureRequest {
  const { draft, orders } = request;
  const { models = [] } = draft ?? {};
  const ofOrders = (_: string, index: number) => isIncluded(orders[index] as PictureOrder);
  const left = models.length > 1 ? models.filter(ofOrders) : models;
  return {
    ...request,
    orders: orders.filter(isIncluded),
    draft: draft && { ...draft, models: draft.models && left },
  };
}

/** The whole request when nothing came of it, else what the service has neither made nor refused. */
export function missingPartOf(request: PictureRequest): PictureRequest {
  const isInVain = request.orders.every(({ end, isLate }) => isLate || end === 'refused' || end === 'lost');
  return filterRequestOrders(request, ({ end, isLate }) => isInVain || isLate || end === 'lost');
}

export const pictureRequests = createOrderStore<PictureRequest>({
  prefix: storageKeys.UNFINISHED_PICTURE_PREFIX,
  revive: (stored) => (Array.isArray(stored.orders) ? (stored as PictureRequest) : undefined),
  isUnderWay: ({ orders }) => orders.some(isOpen),
});

/** Pictures that this window waits for. */
export const ordersInProgressOfThisBrowserTab = (): PictureOrder[] =>
  ordersInProgress(pictureRequests.store.getState().orders.filter(({ isElsewhere }) => !isElsewhere));
