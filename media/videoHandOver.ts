// Passes a picture, a text and a model to the video tab, for a new film.
import { create } from 'zustand';
import { findPhotos, keepFile } from '~/attachments/keptFiles';
import { storageKeys } from '~/foundation/config/storageKeys';
import { decodeBase64 } from '~/foundation/native/base64';
import { localStore, sessionStore } from '~/foundation/native/storage';
import { browserTabId } from '~/foundation/shell/browserTabs';
import { readAsDataUrl } from '~/foundation/ui/pictures/safePicture';

/** What another part of the application passes to the video tab for a new film. */
export interface VideoHandOver {
  /** The id of one of the user's own photos. */
  photo?: string;
  /** The address of a picture, if there is no photo. */
  address?: string;
  model?: string;
  prompt?: string;
}

/**
 * When a photo is passed to the video tab for a new film, session storage keeps a copy of the photo, its file name, the
 * model and the text under these keys. Otherwise a reload would lose them. A large photo doesn't fit into session
 * storage, so the photo's id is stored, too: see `photoKey`. The copy is used only if the photo can't be found by its
 * id. `readStoredHandOver` reads the values in this order.
 */
const KEYS = {
  image: `${storageKeys.VIDEO_HAND_OVER_PREFIX}image_data`,
  name: `${storageKeys.VIDEO_HAND_OVER_PREFIX}image_name`,
  model: `${storageKeys.VIDEO_HAND_OVER_PREFIX}model`,
  prompt: `${storageKeys.VIDEO_HAND_OVER_PREFIX}prompt`,
} as const;

/**
 * Returns the key under which local storage keeps the photo's id. Other browser tabs see the id there, and so don't
 * delete the photo as unused.
 */
const photoKey = () => `${storageKeys.VIDEO_HAND_OVER_PREFIX}photo_${browserTabId()}`;

const handOverStore = create<{ handOver: VideoHandOver | null }>(() => ({ handOver: null }));

const removeStoredHandOver = () => {
  localStore.removeItem(photoKey());
  for (const key of Object.values(KEYS)) sessionStore.removeItem(key);
};

/** Passes a picture, text or model for a new film to the video tab, or all three. Resolves when the tab can open. */
export async function handOverToVideo(handOver: VideoHandOver): Promise<void> {
  handOverStore.setState({ handOver });
  const { photo, model, prompt } = handOver;
  if (!photo) return;
  localStore.setItem(photoKey(), photo);
  if (model) sessionStore.setItem(KEYS.model, model);
  if (prompt) sessionStore.setItem(KEYS.prompt, prompt);
  const [{ file } = {}] = (await findPhotos([photo])) ?? [];
  if (!file) return;
  const image = await readAsDataUrl(file).catch(() => '');
  // If the video tab has taken the hand-over meanwhile, the photo must not be stored. Otherwise the video tab would get
  // the photo a second time. The photo isn't stored either if a newer hand-over has replaced this one.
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

/** Returns what was passed to the video tab for a new film. Returns it only once, because a film costs money. */
export async function takeVideoHandOver(): Promise<VideoHandOver | null> {
  const { handOver } = handOverStore.getState();
  const stored = handOver ? null : readStoredHandOver();
  removeStoredHandOver();
  if (handOver) handOverStore.setState({ handOver: null });
  return handOver ?? stored;
}

/** Returns true while a hand-over waits, so that a video tab that is already open can take it. */
export const useHasVideoHandOver = (): boolean => handOverStore(({ handOver }) => handOver !== null);
