// Requests that outlive their page: the window that loads anew goes on with its own at once, others wait until a window is
// closed. Until then they show what it is working at, and learn how it ended.
import { storageKeys } from '~/foundation/config/storageKeys';
import { takeWork } from '~/foundation/shell/windows';
import { keepStudioDraft } from './composer/keptStudioDraft';
import { begin, showCards } from './pictureOrders';
import { loadFirstPage } from './picturePages';
import { findRequest, openOrdersOf, readRequests, saveRequest, workOf } from './pictureRequests';
import { settleCard, studioStore } from './studioStore';

/** Requests with which this page goes on when their window is gone. */
const followed = new Set<string>();

function takeOver(requestId: string): void {
  // Its window may have come further with it, or to its end.
  const kept = readRequests().find(({ id }) => id === requestId);
  if (!kept) return;
  const { userId: _, windowId: __, ...request } = kept;
  if (request.isRefused) saveRequest(request);
  else void begin(request);
}

function lookAround(): void {
  const requests = readRequests();
  for (const request of requests) {
    const { id, windowId } = request;
    showCards(request);
    if (followed.has(id) || findRequest(id)) continue;
    followed.add(id);
    void takeWork(workOf(id), windowId).then(() => takeOver(id));
  }
  const open = new Set(openOrdersOf(requests).map(({ id }) => id));
  const ended = studioStore.getState().cards.filter(({ id }) => !open.has(id));
  for (const { id } of ended) settleCard(id);
  if (ended.length > 0) void loadFirstPage();
}

let isFollowing = false;

export function followRequests(): void {
  void keepStudioDraft();
  if (isFollowing) return;
  isFollowing = true;
  lookAround();
  window.addEventListener('storage', ({ key }) => {
    if (key?.startsWith(storageKeys.UNFINISHED_PICTURE_PREFIX)) lookAround();
  });
}
