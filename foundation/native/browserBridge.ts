import type { NativeBridge } from './types';

const PREFERENCE_PREFIX = 'preference:';

async function phoneOnly(): Promise<never> {
  throw new Error('This works in the phone application only');
}

/** Storage is missing while pages are rendered ahead, and refuses to work in some private windows. */
function tryStorage<Result>(use: (storage: Storage) => Result): Result | null {
  try {
    return use(localStorage);
  } catch {
    return null;
  }
}

export const browserBridge: NativeBridge = {
  isNative: false,
  platform: 'web',
  preferences: {
    get: async (key) => tryStorage((storage) => storage.getItem(PREFERENCE_PREFIX + key)),
    set: async (key, value) => void tryStorage((storage) => storage.setItem(PREFERENCE_PREFIX + key, value)),
    remove: async (key) => void tryStorage((storage) => storage.removeItem(PREFERENCE_PREFIX + key)),
  },
  app: { getInfo: phoneOnly, exit: phoneOnly, onUrlOpen: () => () => {} },
  files: { write: phoneOnly, remove: phoneOnly, removeFolder: phoneOnly, exists: phoneOnly, addressOf: phoneOnly },
  http: { get: phoneOnly },
  unzip: phoneOnly,
  share: phoneOnly,
  photos: { getAlbums: phoneOnly, createAlbum: phoneOnly, save: phoneOnly },
  takePhoto: phoneOnly,
  opener: { open: phoneOnly },
  statusBar: { setStyle: phoneOnly, setOverlaysWebView: phoneOnly, setBackgroundColor: phoneOnly },
  googleSignIn: { initialize: phoneOnly, signIn: phoneOnly },
};
