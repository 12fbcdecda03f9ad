// What the user has asked for and doesn't have yet. Pictures are paid for when they are ordered: neither a reload nor a
// closed window may cost one, or order it a second time. The chat page reads from here too, so it brings no other code
// along.
import { create } from 'zustand';
import type { ImageEditMode } from '~/foundation/api/fileApi';
import type { UserSettings } from '~/foundation/api/types';
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore } from '~/foundation/native/storage';
import { userStore } from '~/foundation/shell/user';
import { takeWork, windowId } from '~/foundation/shell/windows';
import type { ProgressConfig } from '~/messages/progress/generationTimes';
import type { MergeType } from '../imageModelRules';
import type { Trace } from '../placeOrder';
import type { GenerationMode } from './composer/generationModes';

/** What the service is asked to do. The words are the order's, the photos the request's. */
export type PictureTask =
  | { kind: 'create'; model: string; isImprovedPrompt: boolean }
  | { kind: 'edit'; mode: ImageEditMode; version?: string }
  | { kind: 'merge'; type: MergeType }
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
  trace?: Trace;
  /** Lost: it never reached the service, or nothing came of it. */
  end?: 'made' | 'refused' | 'lost';
}

/** "auto" leaves it to the model. */
export type Shape = NonNullable<UserSettings['imageAspectRatio']>;

/** All that the composer held, so that it can hold it again. */
export interface RequestDraft {
  text: string;
  /** Words that the request didn't take with it. */
  textLeft: string;
  photoIds: readonly string[];
  mode: GenerationMode | null;
  shape?: Shape;
  /** Those chosen in the composer. */
  models?: readonly string[];
}

export interface PictureRequest {
  id: string;
  orders: readonly PictureOrder[];
  /** Pressed buttons have none. */
  draft?: RequestDraft;
  /** Nothing came of it. It waits for the user to repeat it or to let it go. */
  isRefused?: boolean;
}

/** Those that this window looks after. */
export const requestStore = create<{ requests: readonly PictureRequest[] }>(() => ({ requests: [] }));

const PREFIX = storageKeys.UNFINISHED_PICTURE_PREFIX;

export const isOpen = ({ end }: PictureOrder): boolean => end === undefined;

export const openOrdersOf = (requests: readonly PictureRequest[]): PictureOrder[] =>
  requests.flatMap(({ orders }) => orders.filter(isOpen));

/** As the browser keeps it. */
interface KeptRequest extends PictureRequest {
  /** Other users of this browser have requests of their own. */
  userId?: number;
  /** Who looks after it. A window stays the same when its page is loaded anew. */
  windowId: string;
}

export const workOf = (requestId: string): string => `pictures_${requestId}`;

const userId = () => userStore.getState().user?.id;

const isRequest = (stored: unknown): stored is KeptRequest => {
  const { id, windowId, orders } = (stored ?? {}) as Partial<KeptRequest>;
  return typeof id === 'string' && typeof windowId === 'string' && Array.isArray(orders);
};

/** This user's, of every window. */
export const readRequests = (): KeptRequest[] =>
  localStore
    .keys()
    .filter((key) => key.startsWith(PREFIX))
    .map(localStore.readJson)
    .filter(isRequest)
    .filter((request) => request.userId === userId());

export const findRequest = (id: string): PictureRequest | undefined =>
  requestStore.getState().requests.find((request) => request.id === id);

export function saveRequest(request: PictureRequest): void {
  // For as long as this page lives, other windows leave it alone, also while it waits for the user.
  void takeWork(workOf(request.id));
  const kept: KeptRequest = { ...request, userId: userId(), windowId: windowId() };
  localStore.setItem(PREFIX + request.id, JSON.stringify(kept));
  requestStore.setState(({ requests }) => ({
    requests: findRequest(request.id)
      ? requests.map((other) => (other.id === request.id ? request : other))
      : [...requests, request],
  }));
}

export function updateOrder(requestId: string, orderId: string, changes: Partial<PictureOrder>): void {
  const request = findRequest(requestId);
  if (!request) return;
  const orders = request.orders.map((order) => (order.id === orderId ? { ...order, ...changes } : order));
  saveRequest({ ...request, orders });
}

export function forgetRequest(id: string): void {
  localStore.removeItem(PREFIX + id);
  requestStore.setState(({ requests }) => ({ requests: requests.filter((request) => request.id !== id) }));
}
