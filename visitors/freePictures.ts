// Makes the few free pictures of a visitor. Their number is counted in the browser's storage.
import { create } from 'zustand';
import { storageKeys } from '~/foundation/config/storageKeys';
import { storeAndNotifyListeners } from '~/foundation/config/useLocalStorageState';
import { localStore } from '~/foundation/native/storage';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { announceFinishedMedia, announceOrderedMedia } from '~/media/orders/announceMedia';
import { currentVisit, freeChatStore } from './freeChatStore';
import { generateFreePicture } from './visitorApi';

/** The id of the model that makes the free pictures. */
export const FREE_IMAGE_MODEL = 'FLUX-schnell';
const MAX_FREE_PICTURES = 3;

/** A picture that a visitor has ordered, finished or not. */
export interface FreePicture {
  id: number;
  prompt: string;
  /** Missing until the picture is finished. */
  address?: string;
}

interface FreePictures {
  /** First the pictures in progress, with the oldest first, then the finished ones, with the newest first. */
  pictures: FreePicture[];
  /** How many pictures the visitor orders at once. */
  quantity: number;
}

export const freePictureStore = create<FreePictures>(() => ({ pictures: [], quantity: 1 }));

/** Doesn't start at 0, because the example pictures in the same grid have the ids from 0 on. */
let lastId = 1000;

/** Removes the visitor's pictures from the page, and resets how many they order at once. */
export const resetFreePictures = (): void => freePictureStore.setState(freePictureStore.getInitialState());

const inProgressFirst = (pictures: FreePicture[]): FreePicture[] => [
  ...pictures.filter(({ address }) => !address),
  ...pictures.filter(({ address }) => address),
];

function readCount(): number {
  const count = Number(localStore.getItem(storageKeys.FREE_IMAGE_GENERATIONS));
  return Number.isFinite(count) ? count : 0;
}

interface FreePictureRequest {
  prompt: string;
  model: string;
  quantity: number;
  /** Runs for each finished picture. */
  onMade: () => void;
  /**
   * Runs if no picture could be made, so that the caller can return the text to the composer. Doesn't run if the visitor
   * has left the page, because the text is then part of the stored draft.
   */
  onFailed: () => void;
}

/** Starts making pictures. Returns false if the visitor needs an account for them. */
export function makeFreePictures({ prompt, model, quantity, onMade, onFailed }: FreePictureRequest): boolean {
  const count = readCount() + quantity;
  if (model !== FREE_IMAGE_MODEL || count > MAX_FREE_PICTURES) return false;
  storeAndNotifyListeners(storageKeys.FREE_IMAGE_GENERATIONS, count);
  announceOrderedMedia('image');
  const pendingPictures = Array.from({ length: quantity }, () => ({ id: ++lastId, prompt }));
  freePictureStore.setState(({ pictures }) => ({ pictures: inProgressFirst([...pictures, ...pendingPictures]) }));
  const visit = currentVisit();
  const order = { text: prompt };
  freeChatStore.setState(({ pictureOrders }) => ({ pictureOrders: [...pictureOrders, order] }));
  void Promise.all(pendingPictures.map((picture) => makePicture(picture, onMade))).then((made) => {
    if (visit !== currentVisit()) return;
    freeChatStore.setState(({ pictureOrders }) => ({
      pictureOrders: pictureOrders.filter((other) => other !== order),
    }));
    if (!made.includes(true)) onFailed();
  });
  return true;
}

async function makePicture({ id, prompt }: FreePicture, onMade: () => void): Promise<boolean> {
  const change = (next: (picture: FreePicture) => FreePicture[]) =>
    freePictureStore.setState(({ pictures }) => ({
      pictures: inProgressFirst(pictures.flatMap((picture) => (picture.id === id ? next(picture) : [picture]))),
    }));
  try {
    const address = await generateFreePicture(prompt);
    change((picture) => [{ ...picture, address }]);
    announceFinishedMedia('image');
    onMade();
    return true;
  } catch (failure) {
    change(() => []);
    toastFailure(failure);
    return false;
  }
}
