// The few pictures that a visitor may have made. The browser counts them.
import { create } from 'zustand';
import { storageKeys } from '~/foundation/config/storageKeys';
import { storeAndNotifyListeners } from '~/foundation/config/useLocalStorageState';
import { localStore } from '~/foundation/native/storage';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { announceFinishedMedia } from '~/media/announceFinishedMedia';
import { generateFreePicture } from './visitorApi';

export const FREE_IMAGE_MODEL = 'FLUX-schnell';
const MAX_FREE_PICTURES = 3;

export interface FreePicture {
  id: number;
  prompt: string;
  /** Absent while the picture is being made. */
  address?: string;
}

/** The newest picture first. */
export const freePictureStore = create<{ pictures: FreePicture[] }>(() => ({ pictures: [] }));

let lastId = 0;

export const clearFreePictures = (): void => freePictureStore.setState({ pictures: [] });

function readCount(): number {
  const count = Number(localStore.getItem(storageKeys.FREE_IMAGE_GENERATIONS));
  return Number.isFinite(count) ? count : 0;
}

interface FreePictureRequest {
  prompt: string;
  model: string;
  quantity: number;
  /** Told of each picture that was made. */
  onMade: () => void;
  /** Of none: the words are still of use. */
  onFailed: () => void;
}

/** False when an account is needed for it. */
export function makeFreePictures({ prompt, model, quantity, onMade, onFailed }: FreePictureRequest): boolean {
  const count = readCount() + quantity;
  if (model !== FREE_IMAGE_MODEL || count > MAX_FREE_PICTURES) return false;
  storeAndNotifyListeners(storageKeys.FREE_IMAGE_GENERATIONS, count);
  const pendingPictures = Array.from({ length: quantity }, () => ({ id: ++lastId, prompt }));
  freePictureStore.setState(({ pictures }) => ({ pictures: [...pendingPictures, ...pictures] }));
  void Promise.all(pendingPictures.map((picture) => makePicture(picture, onMade))).then((made) => {
    if (!made.includes(true)) onFailed();
  });
  return true;
}

async function makePicture({ id, prompt }: FreePicture, onMade: () => void): Promise<boolean> {
  const change = (next: (picture: FreePicture) => FreePicture[]) =>
    freePictureStore.setState(({ pictures }) => ({
      pictures: pictures.flatMap((picture) => (picture.id === id ? next(picture) : [picture])),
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
