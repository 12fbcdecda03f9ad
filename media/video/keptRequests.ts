// Requests for films that were not ordered yet, as the browser keeps them. Each has a place of its own.
import { storageKeys } from '~/foundation/config/storageKeys';
import { isStorageOwn } from '~/foundation/http/pageOwner';
import { localStore } from '~/foundation/native/storage';
import { userStore } from '~/foundation/shell/user';
import { windowId } from '../windowWork';
import type { FilmRequest } from './filmStore';

export interface KeptRequest extends FilmRequest {
  /** Photos in whose place the picture stands. */
  photosAside: readonly string[];
  userId: number;
  /** The window in which it was written. */
  windowId: string;
  savedAt: number;
}

const PREFIX = `${storageKeys.VIDEO_WISH_PREFIX}draft_`;

export function keepRequest(id: string, request: FilmRequest, photosAside: readonly string[] = []): void {
  const userId = userStore.getState().user?.id;
  if (userId === undefined || !isStorageOwn()) return;
  const kept: KeptRequest = { ...request, photosAside, userId, windowId: windowId(), savedAt: Date.now() };
  localStore.setItem(PREFIX + id, JSON.stringify(kept));
}

export const readKeptRequest = (id: string): KeptRequest | null =>
  localStore.readJson(PREFIX + id) as KeptRequest | null;

export const forgetRequest = (id: string): void => localStore.removeItem(PREFIX + id);

/** The newest first. */
export function readKeptRequests(): (KeptRequest & { id: string })[] {
  const ids = localStore.keys().flatMap((key) => (key.startsWith(PREFIX) ? key.slice(PREFIX.length) : []));
  return ids
    .flatMap((id) => {
      const kept = readKeptRequest(id);
      return kept?.userId === userStore.getState().user?.id && kept ? { ...kept, id } : [];
    })
    .sort((one, other) => other.savedAt - one.savedAt);
}
