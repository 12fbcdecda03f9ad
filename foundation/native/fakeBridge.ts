// A phone for tests: files and preferences in memory, everything else written down.
import type { AppInfo, FileFolder, NativeBridge, NativePlatform, NativeResponse } from './types';

export interface FakeBridge extends NativeBridge {
  /** May be changed at any time; `isNative` follows. */
  platform: NativePlatform;
  readonly info: AppInfo;
  storedPreferences: Map<string, string>;
  /** Base64 contents by folder and path, as in "cache/update.apk". */
  storedFiles: Map<string, string>;
  /** What the phone's own requests answer, by address. Any other address is a 404. */
  answers: Map<string, Partial<NativeResponse>>;
  /** Every call that a real phone would show or act on, such as ["app.exit"]. */
  calls: unknown[][];
  /** Does as the phone does when the user follows a link into the application. */
  openUrl(url: string): void;
}

export function createFakeBridge({
  platform = 'android',
  preferences = {},
  files = {},
}: {
  platform?: NativePlatform;
  preferences?: Record<string, string>;
  files?: Record<string, string>;
} = {}): FakeBridge {
  const storedPreferences = new Map(Object.entries(preferences));
  const storedFiles = new Map(Object.entries(files));
  const answers = new Map<string, Partial<NativeResponse>>();
  const info = { name: 'Tavrin', id: 'example.tavrin', version: '1.4.0', build: '140' };
  const calls: unknown[][] = [];
  const albums: string[] = [];
  const urlListeners = new Set<(url: string) => void>();

  const keyOf = (folder: FileFolder, path: string) => `${folder}/${path}`;
  const record =
    (name: string) =>
    async (...args: unknown[]) => {
      calls.push([name, ...args]);
    };

  return {
    platform,
    get isNative() {
      return this.platform !== 'web';
    },
    info,
    storedPreferences,
    storedFiles,
    answers,
    calls,
    openUrl: (url) => {
      for (const listener of urlListeners) listener(url);
    },

    preferences: {
      get: async (key) => storedPreferences.get(key) ?? null,
      set: async (key, value) => void storedPreferences.set(key, value),
      remove: async (key) => void storedPreferences.delete(key),
    },
    app: {
      getInfo: async () => ({ ...info }),
      exit: record('app.exit'),
      onUrlOpen(listener) {
        urlListeners.add(listener);
        return () => void urlListeners.delete(listener);
      },
    },
    files: {
      write: async (folder, path, base64) => void storedFiles.set(keyOf(folder, path), base64),
      async remove(folder, path) {
        if (!storedFiles.delete(keyOf(folder, path))) throw new Error('File does not exist');
      },
      async removeFolder(folder, path) {
        for (const key of storedFiles.keys()) if (key.startsWith(`${keyOf(folder, path)}/`)) storedFiles.delete(key);
      },
      exists: async (folder, path) => storedFiles.has(keyOf(folder, path)),
      addressOf: async (folder, path) => `file:///${keyOf(folder, path)}`,
    },
    http: {
      get: async (url) => ({ status: answers.has(url) ? 200 : 404, headers: {}, data: '', ...answers.get(url) }),
    },
    unzip: record('unzip'),
    share: record('share'),
    photos: {
      getAlbums: async () => albums.map((name) => ({ name, identifier: `album of ${name}` })),
      async createAlbum(name) {
        albums.push(name);
      },
      save: record('photos.save'),
    },
    takePhoto: async () => ({ format: 'jpeg' }),
    opener: { open: record('opener.open') },
    statusBar: {
      setStyle: record('statusBar.setStyle'),
      setOverlaysWebView: record('statusBar.setOverlaysWebView'),
      setBackgroundColor: record('statusBar.setBackgroundColor'),
    },
    googleSignIn: {
      initialize: record('googleSignIn.initialize'),
      async signIn() {
        calls.push(['googleSignIn.signIn']);
        return { idToken: 'google-id-token' };
      },
    },
  };
}
