// Runs at the sign-out: removes everything that the user has written or attached, but not sent. Orders that are under
// way stay, and go on when the user is back.
import { deleteAllUnusedFiles } from '~/attachments/keptFiles';
import { forgetUnsentDrafts } from '~/chat/drafts/draftEntries';
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore } from '~/foundation/native/storage';
import type { PictureRequest } from '../studio/pictureRequests';

const ORDER_KEY_PREFIXES = [storageKeys.UNFINISHED_FILM_PREFIX, storageKeys.UNFINISHED_PICTURE_PREFIX];

function forgetUnsentOrders(): void {
  const names = localStore.keys().filter((name) => ORDER_KEY_PREFIXES.some((start) => name.startsWith(start)));
  for (const name of names) {
    const { id, isWaiting, draft, ...order } = (localStore.readJson(name) ?? {}) as Partial<PictureRequest>;
    // With `isWaiting`, the request has failed and waits for the user to send it again, so it counts as unsent.
    if (!id || isWaiting) localStore.removeItem(name);
    // `textLeft` is a copy of the text that stayed in the composer when the request was sent, so it is unsent, too.
    else if (draft?.textLeft) {
      localStore.setItem(name, JSON.stringify({ ...order, id, draft: { ...draft, textLeft: '' } }));
    }
  }
}

/** Removes all texts, photos and orders that the user hasn't sent. Orders in progress stay. */
export async function forgetUnsentWork(): Promise<void> {
  forgetUnsentDrafts();
  forgetUnsentOrders();
  await deleteAllUnusedFiles();
}
