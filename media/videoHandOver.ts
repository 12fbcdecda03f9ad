// A photo, and what is to happen in it, on their way to the tab that makes films.
import { create } from 'zustand';
import { storageKeys } from '~/foundation/config/storageKeys';
import { sessionStore } from '~/foundation/native/storage';

interface VideoWish {
  /** The photo itself, or where it lies. */
  file?: File;
  imageUrl?: string;
  model?: string;
  prompt?: string;
}

/** What a reload in between would otherwise cost. A large photo has no room there and is lost with the page. */
const KEYS = {
  image: `${storageKeys.VIDEO_WISH_PREFIX}image_data`,
  name: `${storageKeys.VIDEO_WISH_PREFIX}image_name`,
  model: `${storageKeys.VIDEO_WISH_PREFIX}model`,
  prompt: `${storageKeys.VIDEO_WISH_PREFIX}prompt`,
} as const;

const wishStore = create<{ wish: VideoWish | null }>(() => ({ wish: null }));

const readAsDataUrl = (file: File) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });

const forgetStored = () => {
  for (const key of Object.values(KEYS)) sessionStore.removeItem(key);
};

/** Resolves when the tab may open. */
export async function handOverToVideo(wish: VideoWish): Promise<void> {
  wishStore.setState({ wish });
  const { file, model, prompt } = wish;
  if (!file) return;
  try {
    const image = await readAsDataUrl(file);
    // Taken meanwhile: stored now, it would be handed out a second time.
    if (wishStore.getState().wish !== wish) return;
    sessionStore.setItem(KEYS.image, image);
    sessionStore.setItem(KEYS.name, file.name);
    if (model) sessionStore.setItem(KEYS.model, model);
    if (prompt) sessionStore.setItem(KEYS.prompt, prompt);
  } catch {
    // The photo can't be read any more.
    forgetStored();
  }
}

function readStored(): VideoWish | null {
  const image = sessionStore.getItem(KEYS.image);
  if (!image) return null;
  const [, type = 'image/png', data = ''] = /^data:([^;,]+);base64,(.*)$/s.exec(image) ?? [];
  const bytes = Uint8Array.from(atob(data), (sign) => sign.charCodeAt(0));
  return {
    file: new File([bytes], sessionStore.getItem(KEYS.name) ?? 'image.png', { type }),
    model: sessionStore.getItem(KEYS.model) ?? undefined,
    prompt: sessionStore.getItem(KEYS.prompt) ?? undefined,
  };
}

/** Hands each wish out once: a film is paid for. */
export function takeVideoWish(): VideoWish | null {
  const wish = wishStore.getState().wish ?? readStored();
  forgetStored();
  if (wish) wishStore.setState({ wish: null });
  return wish;
}

/** For a tab that is open already when a wish arrives. */
export const useHasVideoWish = (): boolean => wishStore(({ wish }) => wish !== null);
