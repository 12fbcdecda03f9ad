// Requests that outlive their page: the window that loads anew goes on with its own at once, others when it is closed.
import { keepStudioDraft } from './composer/keptStudioDraft';
import { resume } from './pictureOrders';
import { refreshPictures } from './picturePages';
import { openOrdersOf, type PictureRequest, pictureRequests } from './pictureRequests';

const openCount = (request?: PictureRequest) => (request ? openOrdersOf([request]).length : 0);

export async function followRequests(): Promise<void> {
  void keepStudioDraft();
  pictureRequests.lookAround({
    takeOver: (request) => (request.isWaiting ? pictureRequests.save(request) : void resume(request)),
    hear: (before, now) => openCount(now) < openCount(before) && void refreshPictures(),
  });
}
