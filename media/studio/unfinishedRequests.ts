// Requests that outlive their page: the window that loads anew goes on with its own at once, others wait until a window is
// closed. Until then they show what it is working at, and learn how it ended.
import { storageKeys } from '~/foundation/config/storageKeys';
import { takeWork } from '../windowWork';
import { keepStudioDraft, keptPhotoIds } from './composer/keptStudioDraft';
import { begin, showCards } from './pictureOrders';
import { loadFirstPage } from './picturePages';
import { claimPhotos, openOrdersOf, PAGE_ID, readRequests, saveRequest, workOf } from './pictureRequests';
import { forgetPhotosExcept } from './studioPhotos';
import { settleCard, studioStore } from './studioStore';

/** Pages whose requests this one goes on with when they are gone. */
const followed = new Set<string>([PAGE_ID]);

function takeOver(pageId: string): void {
  for (const { userId: _, windowId: __, pageId: owner, ...request } of readRequests()) {
    if (owner !== pageId) continue;
    if (request.isRefused) saveRequest(request);
    else void begin(request);
  }
}

function lookAround(): void {
  const requests = readRequests();
  for (const request of requests) {
    const { pageId, windowId } = request;
    showCards(request);
    if (followed.has(pageId)) continue;
    followed.add(pageId);
    void takeWork(workOf(pageId), windowId).then(() => takeOver(pageId));
  }
  const open = new Set(openOrdersOf(requests).map(({ id }) => id));
  const ended = studioStore.getState().cards.filter(({ id }) => !open.has(id));
  for (const { id } of ended) settleCard(id);
  if (ended.length > 0) void loadFirstPage();
}

let isFollowing = false;

export function followRequests(): void {
  if (isFollowing) return;
  isFollowing = true;
  void forgetPhotosExcept(() => [...readRequests().flatMap(({ draft }) => draft?.photoIds ?? []), ...keptPhotoIds()]);
  claimPhotos();
  void keepStudioDraft();
  lookAround();
  window.addEventListener('storage', ({ key }) => {
    if (key?.startsWith(storageKeys.UNFINISHED_PICTURE_PREFIX)) lookAround();
  });
}
