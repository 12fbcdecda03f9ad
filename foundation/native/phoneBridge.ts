// Calls the phone's plugins. Each plugin is loaded when it is first used, so browsers never download any.
import type { FileFolder, NativeBridge } from './types';

/** Ends a download when the connection has been silent for this long. */
const SILENCE_MS = 60_000;

const preferencesPlugin = () => import('@capacitor/preferences');
const appPlugin = () => import('@capacitor/app');
const mediaPlugin = () => import('@capacitor-community/media');
const signInPlugin = () => import('@capgo/capacitor-social-login');

async function filesystem(folder: FileFolder) {
  const { Directory, Filesystem } = await import('@capacitor/filesystem');
  // The plugin is returned inside an object. Otherwise `await` would take the plugin for a promise, because a plugin
  // has a function for every name, also for "then".
  return { Filesystem, directory: folder === 'cache' ? Directory.Cache : Directory.Data };
}

/**
 * Returns the plain path of a "file://" address. Only the zip plugin needs the path. Other plugins need the address.
 */
const pathOfFileAddress = (address: string) => decodeURIComponent(address.replace(/^file:\/\//, ''));

/** Returns the functions of the phone app, which use the phone's plugins. */
export const phoneBridge = (platform: 'android' | 'ios'): NativeBridge => ({
  isNative: true,
  platform,

  preferences: {
    async get(key) {
      const { Preferences } = await preferencesPlugin();
      return (await Preferences.get({ key })).value;
    },
    async set(key, value) {
      const { Preferences } = await preferencesPlugin();
      await Preferences.set({ key, value });
    },
    async remove(key) {
      const { Preferences } = await preferencesPlugin();
      await Preferences.remove({ key });
    },
  },

  app: {
    async getInfo() {
      const { App } = await appPlugin();
      return App.getInfo();
    },
    async exit() {
      const { App } = await appPlugin();
      await App.exitApp();
    },
    async minimize() {
      const { App } = await appPlugin();
      await App.minimizeApp();
    },
    onUrlOpen(listener) {
      const subscription = appPlugin().then(({ App }) => App.addListener('appUrlOpen', ({ url }) => listener(url)));
      return () => void subscription.then((handle) => handle.remove());
    },
    onBack(listener) {
      const subscription = appPlugin().then(({ App }) => App.addListener('backButton', listener));
      return () => void subscription.then((handle) => handle.remove());
    },
  },

  cookies: {
    async set(url, { name, value, expires }) {
      const { CapacitorCookies } = await import('@capacitor/core');
      // The plugin writes the path at the end of the cookie, so other attributes can follow the path here. Without
      // these attributes, Android sends the cookie with none of the page's requests.
      const path = '/; SameSite=None; Secure';
      await CapacitorCookies.setCookie({ url, key: name, value, expires, path });
    },
    async remove(url, key) {
      const { CapacitorCookies } = await import('@capacitor/core');
      await CapacitorCookies.deleteCookie({ url, key });
    },
  },

  files: {
    async download(folder, path, url) {
      const { Filesystem, directory } = await filesystem(folder);
      // Without time-outs, Android would wait for ever when a connection has gone silent.
      await Filesystem.downloadFile({ directory, path, url, connectTimeout: SILENCE_MS, readTimeout: SILENCE_MS });
    },
    async read(folder, path) {
      const { Capacitor } = await import('@capacitor/core');
      const response = await fetch(Capacitor.convertFileSrc(await this.addressOf(folder, path)));
      if (!response.ok) throw new Error(`The phone's file ${path} can't be read`);
      return response.arrayBuffer();
    },
    async remove(folder, path) {
      const { Filesystem, directory } = await filesystem(folder);
      await Filesystem.deleteFile({ directory, path });
    },
    async removeFolder(folder, path) {
      const { Filesystem, directory } = await filesystem(folder);
      await Filesystem.rmdir({ directory, path, recursive: true });
    },
    async exists(folder, path) {
      const { Filesystem, directory } = await filesystem(folder);
      return Filesystem.stat({ directory, path }).then(
        () => true,
        () => false,
      );
    },
    async addressOf(folder, path) {
      const { Filesystem, directory } = await filesystem(folder);
      return (await Filesystem.getUri({ directory, path })).uri;
    },
  },

  http: {
    async get(url, options) {
      const { CapacitorHttp } = await import('@capacitor/core');
      return CapacitorHttp.get({ url, ...options });
    },
  },

  async unzip(archive, destination) {
    const { CapacitorZip } = await import('@capgo/capacitor-zip');
    await CapacitorZip.unzip({ source: pathOfFileAddress(archive), destination: pathOfFileAddress(destination) });
  },

  async share(content) {
    const { Share } = await import('@capacitor/share');
    await Share.share(content);
  },

  photos: {
    async getAlbums() {
      const { Media } = await mediaPlugin();
      return (await Media.getAlbums()).albums;
    },
    async createAlbum(name) {
      const { Media } = await mediaPlugin();
      await Media.createAlbum({ name });
    },
    async save(kind, file) {
      const { Media } = await mediaPlugin();
      await (kind === 'video' ? Media.saveVideo(file) : Media.savePhoto(file));
    },
  },

  async takePhoto() {
    const { Camera, CameraResultType, CameraSource } = await import('@capacitor/camera');
    return Camera.getPhoto({
      quality: 90,
      allowEditing: false,
      resultType: CameraResultType.Uri,
      source: CameraSource.Camera,
    });
  },

  opener: {
    async open(filePath, contentType) {
      const { FileOpener } = await import('@capacitor-community/file-opener');
      await FileOpener.open({ filePath, contentType });
    },
  },

  statusBar: {
    async setStyle(style) {
      // `SystemBars` styles the status bar and the lower navigation bar, because the page's colour is behind both.
      const { SystemBars, SystemBarsStyle } = await import('@capacitor/core');
      await SystemBars.setStyle({ style: style === 'DARK' ? SystemBarsStyle.Dark : SystemBarsStyle.Light });
    },
    async setOverlaysWebView(overlay) {
      const { StatusBar } = await import('@capacitor/status-bar');
      await StatusBar.setOverlaysWebView({ overlay });
    },
    async setBackgroundColor(color) {
      // On iPhones the page itself is visible behind the status bar, so there is no other background to colour.
      if (platform === 'ios') return;
      const { EdgeToEdge } = await import('@capawesome/capacitor-android-edge-to-edge-support');
      await EdgeToEdge.setBackgroundColor({ color });
    },
  },

  googleSignIn: {
    async initialize({ web, ios }) {
      const { SocialLogin } = await signInPlugin();
      await SocialLogin.initialize({
        google: { webClientId: web, iOSClientId: ios, iOSServerClientId: web, mode: 'online' },
      });
    },
    async signIn() {
      const { SocialLogin } = await signInPlugin();
      // Without `forcePrompt`, an iPhone signs in with the last account again, and the user can't choose another one.
      // `scopes` for e-mail address and profile aren't needed, and Android rejects them.
      const { result } = await SocialLogin.login({ provider: 'google', options: { forcePrompt: true } });
      return { idToken: result.responseType === 'online' ? result.idToken : null };
    },
  },
});
