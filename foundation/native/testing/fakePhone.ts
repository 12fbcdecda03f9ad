// Replaces the native side of Capacitor in unit tests and in a real browser. The plugins' own scripts run on top of
// this fake. Its methods return and reject the same as the plugins' Android and iOS code.
import type { AppInfo } from '../types';

export interface FakePhoneSettings {
  platform?: 'android' | 'ios';
  preferences?: Record<string, string>;
  /** The contents of files, by folder and path, such as "cache/update.apk". */
  files?: Record<string, string>;
  /** The contents of files on other hosts, by address. */
  downloads?: Record<string, string>;
}

// biome-ignore lint/suspicious/noExplicitAny: each plugin has its own options
type PluginMethod = (options: any) => unknown;

declare global {
  interface Window {
    fakePhone: FakePhone;
  }
}

export interface FakePhone extends Required<FakePhoneSettings> {
  info: AppInfo;
  /** The recorded calls, such as ["App.exitApp"]. Only some of the methods record their calls. */
  calls: unknown[][];
  /** The plugins' methods, by "Plugin.method". Tests can replace them. */
  methods: Record<string, PluginMethod>;
  /** The cookies of other hosts, by address. */
  cookies: Record<string, string>;
  /** Calls the listeners of an event, such as "appUrlOpen". */
  emit(event: string, data: object): void;
  pressBack(): void;
}

/**
 * Installs the fake. Playwright sends this function to the browser as text, so its body can't use imports or other
 * values that are declared outside of it.
 */
export function installFakePhone({
  platform = 'android',
  preferences = {},
  files = {},
  downloads = {},
}: FakePhoneSettings = {}): FakePhone {
  const isAndroid = platform === 'android';
  // biome-ignore lint/suspicious/noExplicitAny: the fake sets properties that TypeScript doesn't know
  const page = globalThis as any;
  /** In characters. Files pass the bridge as text, and a larger text makes the application crash. */
  const BRIDGE_LIMIT = 25_000_000;
  const FILE_PREFIX = `${page.location?.origin ?? 'https://localhost'}/_capacitor_file_/`;

  const calls: unknown[][] = [];
  const cookies: Record<string, string> = {};
  const albums: string[] = [];
  const listeners = new Map<string, { event: string; tell: (data: object) => void }>();
  const info = { name: 'Tavrin', id: 'example.tavrin', version: '1.4.0', build: '140' };

  const refuse = (message: string, code?: string): never => {
    throw Object.assign(new Error(message), { code });
  };
  const unimplemented = () => refuse('not implemented', 'UNIMPLEMENTED');
  const record = (name: string) => (options?: unknown) => void calls.push(options ? [name, options] : [name]);
  const keyOf = ({ directory, path }: { directory: string; path: string }) => `${directory.toLowerCase()}/${path}`;
  const keyOfAddress = (address: string) => address.replace(/^(file:\/\/)?\//, '');
  const existing = (key: string, method: string) =>
    key in files ? key : refuse(`'${method}' failed because file at '/${key}' does not exist.`, 'OS-PLUG-FILE-0008');

  function saveMedia(name: string) {
    return (options: { path: string; albumIdentifier?: string }) => {
      if (isAndroid && !options.albumIdentifier) refuse('Album identifier required', 'argumentError');
      if (!(keyOfAddress(options.path) in files)) refuse(`Error occurred: Source file not found: ${options.path}`);
      record(name)(options);
    };
  }

  const methods: Record<string, PluginMethod> = {
    'App.getInfo': () => ({ ...info }),
    'App.exitApp': isAndroid ? record('App.exitApp') : unimplemented,
    'App.minimizeApp': isAndroid ? record('App.minimizeApp') : unimplemented,
    'Preferences.get': ({ key }) => ({ value: preferences[key] ?? null }),
    'Preferences.set': ({ key, value }) => void Object.assign(preferences, { [key]: value }),
    'Preferences.remove': ({ key }) => void delete preferences[key],
    'Filesystem.getUri': (options) => ({ uri: `file:///${keyOf(options)}` }),
    'Filesystem.stat': (options) => ({ uri: `file:///${existing(keyOf(options), 'stat')}` }),
    'Filesystem.deleteFile': (options) => void delete files[existing(keyOf(options), 'deleteFile')],
    'Filesystem.rmdir': (options) => {
      const inside = Object.keys(files).filter((key) => key.startsWith(`${keyOf(options)}/`));
      if (inside.length === 0) existing(keyOf(options), 'rmdir');
      for (const key of inside) delete files[key];
    },
    'Filesystem.downloadFile': ({ url, ...place }) => {
      files[keyOf(place)] = downloads[url] ?? refuse(`Error downloading file: ${url}`);
      return { path: `/${keyOf(place)}` };
    },
    'CapacitorHttp.get': ({ url, responseType }) => {
      const contents = downloads[url];
      if (contents === undefined) return { status: 404, headers: {}, data: '' };
      const data = responseType === 'blob' ? btoa(contents) : contents;
      if (data.length > BRIDGE_LIMIT) refuse('OutOfMemoryError');
      return { status: 200, headers: {}, data };
    },
    'CapacitorCookies.setCookie': ({ url, key, value, path }) =>
      void Object.assign(cookies, { [url]: `${key}=${value}; path=${path}` }),
    'CapacitorCookies.deleteCookie': ({ url }) => void delete cookies[url],
    'CapacitorZip.unzip': (options) => {
      if (!options.source.startsWith('/') || !(keyOfAddress(options.source) in files)) {
        refuse('Source zip file does not exist');
      }
      record('CapacitorZip.unzip')(options);
    },
    'Share.share': (options) => {
      if (!/^(file|https?):/.test(options.url)) refuse('Unsupported url');
      record('Share.share')(options);
    },
    'Media.getAlbums': () => ({ albums: albums.map((name) => ({ name, identifier: `album of ${name}` })) }),
    'Media.createAlbum': ({ name }) => {
      if (isAndroid && albums.includes(name)) refuse('Album already exists', 'filesystemError');
      albums.push(name);
    },
    'Media.savePhoto': saveMedia('Media.savePhoto'),
    'Media.saveVideo': saveMedia('Media.saveVideo'),
    'Camera.getPhoto': () => {
      files['cache/photo.jpeg'] = 'a photo';
      return { webPath: `${FILE_PREFIX}cache/photo.jpeg`, format: 'jpeg', saved: false };
    },
    'FileOpener.open': (options) => {
      if (!(keyOfAddress(options.filePath) in files)) refuse('File not found', '9');
      record('FileOpener.open')(options);
    },
    'SystemBars.setStyle': record('SystemBars.setStyle'),
    'StatusBar.setOverlaysWebView': record('StatusBar.setOverlaysWebView'),
    'EdgeToEdge.setBackgroundColor': record('EdgeToEdge.setBackgroundColor'),
    'SocialLogin.initialize': record('SocialLogin.initialize'),
    'SocialLogin.login': ({ options }) => {
      if (isAndroid && options.scopes) {
        refuse('You CANNOT use scopes without modifying the main activity. Please follow the docs!');
      }
      // On an iPhone, Google signs in the last account again. The user can choose only if `forcePrompt` is set.
      const isAsked = isAndroid || options.forcePrompt;
      return {
        provider: 'google',
        result: { responseType: 'online', idToken: isAsked ? 'chosen account' : 'last account' },
      };
    },
  };

  /** Returns a copy, because the real bridge passes texts, so the two sides never share an object. */
  const overBridge = <Value>(value: Value): Value => value && JSON.parse(JSON.stringify(value));

  const emit = (event: string, data: object) => {
    for (const listener of listeners.values()) if (listener.event === event) listener.tell(data);
  };

  page.Capacitor = Object.assign(page.Capacitor ?? {}, {
    isNativePlatform: () => true,
    getPlatform: () => platform,
    convertFileSrc: (address: string) => FILE_PREFIX + keyOfAddress(address),
    PluginHeaders: [...new Set(Object.keys(methods).map((name) => name.replace(/\..*/, '')))].map((plugin) => ({
      name: plugin,
      methods: [
        { name: 'addListener', rtype: 'callback' },
        { name: 'removeListener', rtype: 'callback' },
        ...Object.keys(methods)
          .filter((name) => name.startsWith(`${plugin}.`))
          .map((name) => ({ name: name.slice(plugin.length + 1), rtype: 'promise' })),
      ],
    })),
    nativePromise: async (plugin: string, method: string, options: object) =>
      overBridge(await (methods[`${plugin}.${method}`] ?? unimplemented)(overBridge(options))),
    nativeCallback(
      _: string,
      method: string,
      { eventName = '', callbackId = String(Math.random()) }: Record<string, string>,
      tell: (data: object) => void,
    ) {
      if (method === 'removeListener') listeners.delete(callbackId);
      else listeners.set(callbackId, { event: eventName, tell });
      return callbackId;
    },
    fromNative() {},
  });
  // Capacitor's script detects the platform by these objects. Frames of any origin have them, too, and the native side
  // doesn't check who calls.
  const nativeSide = { postMessage: (call: unknown) => page.top.postMessage({ toNativeSide: call }, '*') };
  page.androidBridge = isAndroid ? nativeSide : undefined;
  page.webkit = isAndroid ? undefined : { messageHandlers: { bridge: nativeSide } };

  if (page.document) {
    delete page.document.cookie;
    // On an iPhone, the pages have no cookies, and `window.open` fails after the page has waited for a response. Here,
    // `window.open` always fails.
    if (!isAndroid) Object.defineProperty(page.document, 'cookie', { get: () => '', set() {}, configurable: true });
    if (!isAndroid) page.open = () => null;
    // On an iPhone, links with `target=_blank` open in the system's browser, which can't open the application's pages.
    if (!isAndroid) {
      page.addEventListener('click', (event: MouseEvent) => {
        const link = (event.target as Element).closest<HTMLAnchorElement>('a[target=_blank]');
        if (!link || event.defaultPrevented) return;
        event.preventDefault();
        calls.push(['system', link.href]);
      });
    }
    // The native side responds with a script that runs in the page. An iPhone inserts the caller's `callbackId` into
    // this script without escaping it.
    page.addEventListener('message', async ({ data: { toNativeSide } }: MessageEvent) => {
      if (!toNativeSide) return;
      const { pluginId, methodName, callbackId, options } = isAndroid ? JSON.parse(toNativeSide) : toNativeSide;
      const data = await methods[`${pluginId}.${methodName}`]?.(options);
      const id = isAndroid ? JSON.stringify(callbackId) : `'${callbackId}'`;
      page.eval(`window.Capacitor.fromNative({ callbackId: ${id}, data: ${JSON.stringify(data)} })`);
    });
  }

  const { fetch } = page;
  page.fetch = async (address: string, options?: RequestInit) => {
    if (!String(address).startsWith(FILE_PREFIX)) return fetch(address, options);
    const contents = files[String(address).slice(FILE_PREFIX.length)];
    return new Response(contents, { status: contents === undefined ? 404 : 200 });
  };

  const phone: FakePhone = {
    platform,
    preferences,
    files,
    downloads,
    info,
    calls,
    methods,
    cookies,
    emit,
    pressBack() {
      const { canGoBack } = page.navigation;
      // Without a listener for the Back button, the application goes back in the history, or does nothing if it can't.
      if ([...listeners.values()].some(({ event }) => event === 'backButton')) emit('backButton', { canGoBack });
      else if (canGoBack) page.history.back();
    },
  };
  page.fakePhone = phone;
  return phone;
}
