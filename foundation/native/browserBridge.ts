// Replaces the phone app's native functions in browsers. Only the preferences work: they are in local storage.
import { localStore } from './storage';
import type { NativeBridge } from './types';

const PREFERENCE_PREFIX = 'preference:';

async function phoneOnly(): Promise<never> {
  throw new Error('This works in the phone app only');
}

/** Except for the preferences, all functions reject, and the listeners are never called. */
export const browserBridge: NativeBridge = {
  isNative: false,
  platform: 'web',
  preferences: {
    get: async (key) => localStore.getItem(PREFERENCE_PREFIX + key),
    set: async (key, value) => localStore.setItem(PREFERENCE_PREFIX + key, value),
    remove: async (key) => localStore.removeItem(PREFERENCE_PREFIX + key),
  },
  app: { getInfo: phoneOnly, exit: phoneOnly, minimize: phoneOnly, onUrlOpen: () => () => {}, onBack: () => () => {} },
  cookies: { set: phoneOnly, remove: phoneOnly },
  files: {
    download: phoneOnly,
    read: phoneOnly,
    remove: phoneOnly,
    removeFolder: phoneOnly,
    exists: phoneOnly,
    addressOf: phoneOnly,
  },
  http: { get: phoneOnly },
  unzip: phoneOnly,
  share: phoneOnly,
  photos: { getAlbums: phoneOnly, createAlbum: phoneOnly, save: phoneOnly },
  takePhoto: phoneOnly,
  opener: { open: phoneOnly },
  statusBar: { setStyle: phoneOnly, setOverlaysWebView: phoneOnly, setBackgroundColor: phoneOnly },
  googleSignIn: { initialize: phoneOnly, signIn: phoneOnly },
};
