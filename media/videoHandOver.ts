// A photo, and what is to happen in it, on their way to the tab that makes films.
import { create } from 'zustand';
import { findPhotos, keepFile } from '~/attachments/keptFiles';
import { storageKeys } from '~/foundation/config/storageKeys';
import { decodeBase64 } from '~/foundation/native/base64';
import { localStore, sessionStore } from '~/foundation/native/storage';
import { windowId } from '~/foundation/shell/windows';
import { readAsDataUrl } from '~/foundation/ui/pictures/merePicture';

export interface VideoWish {
  /** By its id, a photo of the user's own. */
  photo?: string;
  /** Or where a picture lies. */
  address?: string;
  model?: string;
  prompt?: string;
}

/** What a reload in between would otherwise cost. A large photo has no room here: */
const KEYS = {
  image: `${storageKeys.VIDEO_WISH_PREFIX}image_data`,
  name: `${storageKeys.VIDEO_WISH_PREFIX}image_name`,
  model: `${storageKeys.VIDEO_WISH_PREFIX}model`,
  prompt: `${storageKeys.VIDEO_WISH_PREFIX}prompt`,
} as const;

/** it is found by its id. That stands where other windows see it, since they tidy up what nobody seems to need. */
const photoKey = () => `${storageKeys.VIDEO_WISH_PREFIX}photo_${windowId()}`;

const wishStore = create<{ wish: VideoWish | null }>(() => ({ wish: null }));

const forgetStored = () => {
  localStore.removeItem(photoKey());
  for (const key of Object.values(KEYS)) sessionStore.removeItem(key);
};

/** Resolves when the tab may open. */
export async function handOverToVideo(wish: VideoWish): Promise<void> {
  wishStore.setState({ wish });
  const { photo, model, prompt } = wish;
  if (!photo) return;
  localStore.setItem(photoKey(), photo);
  if (model) sessionStore.setItem(KEYS.model, model);
  if (prompt) sessionStore.setItem(KEYS.prompt, prompt);
  const [{ file } = {}] = (await findPhotos([photo])) ?? [];
  if (!file) return;
  const image = await readAsDataUrl(file).catch(() => '');
  // Taken meanwhile: stored now, it would be handed out a second time.
  if (wishStore.getState().wish !== wish) return;
  sessionStore.setItem(KEYS.name, file.name);
  sessionStore.setItem(KEYS.image, image);
}

function fileOf(image: string, name: string): File {
  const [, type = 'image/png', data = ''] = /^data:([^;,]+);base64,(.*)$/s.exec(image) ?? [];
  return new File([decodeBase64(data)], name, { type });
}

async function readStored(): Promise<VideoWish | null> {
  const photo = localStore.getItem(photoKey()) ?? undefined;
  const [image, name, model, prompt] = Object.values(KEYS).map((key) => sessionStore.getItem(key) ?? undefined);
  if (!photo && !image) return null;
  const isKept = photo && (await findPhotos([photo]));
  return { photo: isKept || !image ? photo : keepFile(fileOf(image, name ?? 'image.png')).id, model, prompt };
}

/** Hands each wish out once: a film is paid for. */
export async function takeVideoWish(): Promise<VideoWish | null> {
  const { wish } = wishStore.getState();
  const stored = wish ? null : readStored();
  forgetStored();
  if (wish) wishStore.setState({ wish: null });
  return wish ?? stored;
}

/** For a tab that is open already when a wish arrives. */
export const useHasVideoWish = (): boolean => wishStore(({ wish }) => wish !== null);
