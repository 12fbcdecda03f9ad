// How many pictures one request creates. Each picture costs money, so each browser tab orders the number that it shows,
// even if the user has chosen another number in another browser tab. New browser tabs begin with the latest choice.
import { create } from 'zustand';
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore, sessionStore } from '~/foundation/native/storage';

/** The numbers of pictures that the user can choose for one request. */
export const PICTURE_QUANTITIES: readonly number[] = [1, 2, 3, 4];

const STORES = [sessionStore, localStore];

function readStored(): number {
  const stored = STORES.map((store) => store.readJson(storageKeys.IMAGE_QUANTITY)) as number[];
  return stored.find((quantity) => PICTURE_QUANTITIES.includes(quantity)) ?? 1;
}

const quantityStore = create<{ quantity: number }>(() => ({ quantity: readStored() }));

/** Returns how many pictures the user gets at once if a single model is chosen. For use outside of components. */
export const readPictureQuantity = (): number => quantityStore.getState().quantity;

/** Returns how many pictures the user gets at once if a single model is chosen. */
export const usePictureQuantity = (): number => quantityStore(({ quantity }) => quantity);

/** Changes and stores how many pictures one request creates. */
export function setPictureQuantity(quantity: number): void {
  quantityStore.setState({ quantity });
  for (const store of STORES) store.setItem(storageKeys.IMAGE_QUANTITY, String(quantity));
}
