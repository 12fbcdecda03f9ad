// Whoever signs out leaves nothing behind that he has written or attached and not sent. What is under way stays: he finds it
// when he is back.
import { deleteAllUnusedPhotos } from '~/attachments/keptFiles';
import { forgetUnsentDrafts } from '~/chat/drafts/draftEntries';
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore } from '~/foundation/native/storage';
import type { PictureRequest } from './studio/pictureRequests';

const ORDER_KEY_PREFIXES = [storageKeys.UNFINISHED_FILM_PREFIX, storageKeys.UNFINISHED_PICTURE_PREFIX];

function forgetUnsentOrders(): void {
  const names = localStore.keys().filter((name) => ORDER_KEY_PREFIXES.some((start) => name.startsWith(start)));
  for (const name of names) {
    const { id, isWaiting, draft, ...order } = (localStore.readJson(name) ?? {}) as Partial<PictureRequest>;
    // Nothing has come of it, and it waits to be sent again.
    if (!id || isWaiting) localStore.removeItem(name);
    // Words that the request has left in the composer.
    else if (draft?.textLeft) {
      localStore.setItem(name, JSON.stringify({ ...order, id, draft: { ...draft, textLeft: '' } }));
    }
  }
}

export async function forgetUnsentWork(): Promise<void> {
  forgetUnsentDrafts();
  forgetUnsentOrders();
  await deleteAllUnusedPhotos();
}
