// A photo, and what is to happen in it, on their way to the tab that makes films.
import { create } from 'zustand';
import { findPhotos, keepFile } from '~/attachments/keptFiles';
import { storageKeys } from '~/foundation/config/storageKeys';
import { decodeBase64 } from '~/foundation/native/base64';
import { localStore, sessionStore } from '~/foundation/native/storage';
import { browserTabId } from '~/foundation/shell/browserTabs';
import { readAsDataUrl } from '~/foundation/ui/pictures/safePicture';

export interface VideoHandOver {
  /** By its id, a photo of the user's own. */
  photo?: string;
  /** Or where a picture lies. */
  address?: string;
  model?: string;
  prompt?: string;
}

/** What a reload in between would otherwise cost. A large photo has no room here: */
const KEYS = {
  image: `${storageKeys.VIDEO_HAND_OVER_PREFIX}image_data`,
  name: `${storageKeys.VIDEO_HAND_OVER_PREFIX}image_name`,
  model: `${storageKeys.VIDEO_HAND_OVER_PREFIX}model`,
  prompt: `${storageKeys.VIDEO_HAND_OVER_PREFIX}prompt`,
} as const;

/** it is found by its id. That stands where other windows see it, since they tidy up what nobody seems to need. */
const photoKey = () => `${storageKeys.VIDEO_HAND_OVER_PREFIX}photo_${browserTabId()}`;

const handOverStore = create<{ handOver: VideoHandOver | null }>(() => ({ handOver: null }));

const removeStoredHandOver = () => {
  localStore.removeItem(photoKey());
  for (const key of Object.values(KEYS)) sessionStore.removeItem(key);
};

/** Resolves when the tab may open. */
export async function handOverToVideo(handOver: VideoHandOver): Promise<void> {
  handOverStore.setState({ handOver: handOver });
  const { photo, model, prompt } = handOver;
  if (!photo) return;
  localStore.setItem(photoKey(), photo);
  if (model) sessionStore.setItem(KEYS.model, model);
  if (prompt) sessionStore.setItem(KEYS.prompt, prompt);
  const [{ file } = {}] = (await findPhotos([photo])) ?? [];
  if (!file) return;
  const image = await readAsDataUrl(file).catch(() => '');
  // Taken meanwhile: stored now, it would be handed out a second time.
  if (handOverStore.getState().handOver !== handOver) return;
  sessionStore.setItem(KEYS.name, file.name);
  sessionStore.setItem(KEYS.image, image);
}

function fileOf(image: string, name: string): File {
  const [, type = 'image/png', data = ''] = /^data:([^;,]+);base64,(.*)$/s.exec(image) ?? [];
  return new File([decodeBase64(data)], name, { type });
}

async function readStoredHandOver(): Promise<VideoHandOver | null> {
  const photo = localStore.getItem(photoKey()) ?? undefined;
  const [image, name, model, prompt] = Object.values(KEYS).map((key) => sessionStore.getItem(key) ?? undefined);
  if (!photo && !image) return null;
  const isKept = photo && (await findPhotos([photo]));
  return { photo: isKept || !image ? photo : keepFile(fileOf(image, name ?? 'image.png')).id, model, prompt };
}

/** Hands each wish out once: a film is paid for. */
export async function takeVideoHandOver(): Promise<VideoHandOver | null> {
  const { handOver } = handOverStore.getState();
  const stored = handOver ? null : readStoredHandOver();
  removeStoredHandOver();
  if (handOver) handOverStore.setState({ handOver: null });
  return handOver ?? stored;
}

/** For a tab that is open already when a wish arrives. */
export const useHasVideoHandOver = (): boolean => handOverStore(({ handOver }) => handOver !== null);
