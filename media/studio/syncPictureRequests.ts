// Resumes picture requests after a reload, and takes over those of other browser tabs when these are closed.
import { keepStudioDraft } from './composer/keptStudioDraft';
import { refreshPictures } from './pictureList';
import { resumeRequest } from './pictureOrders';
import { openOrdersOf, type PictureRequest, pictureRequests } from './pictureRequests';

const openCount = (request?: PictureRequest) => (request ? openOrdersOf([request]).length : 0);

/** Restores the studio's draft, and resumes picture requests that a reload or a closed browser tab has interrupted. */
export async function syncPictureRequests(): Promise<void> {
  void keepStudioDraft();
  pictureRequests.syncWithStorage({
    takeOver: (request) => (request.isWaiting ? pictureRequests.save(request) : void resumeRequest(request)),
    onOtherBrowserTabOrder: (before, now) => openCount(now) < openCount(before) && void refreshPictures(),
  });
}
