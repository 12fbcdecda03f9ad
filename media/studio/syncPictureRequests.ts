// Requests that outlive their page: the window that loads anew goes on with its own at once, others when it is closed.
import { keepStudioDraft } from './composer/keptStudioDraft';
import { refreshPictures } from './pictureList';
import { resumeRequest } from './pictureOrders';
import { openOrdersOf, type PictureRequest, pictureRequests } from './pictureRequests';

const openCount = (request?: PictureRequest) => (request ? openOrdersOf([request]).length : 0);

export async function syncPictureRequests(): Promise<void> {
  void keepStudioDraft();
  pictureRequests.syncWithStorage({
    takeOver: (request) => (request.isWaiting ? pictureRequests.save(request) : void resumeRequest(request)),
    onOtherBrowserTabOrder: (before, now) => openCount(now) < openCount(before) && void refreshPictures(),
  });
}
