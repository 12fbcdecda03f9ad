// The functions of the phone app that the pages use.

/** Where the page runs: in a browser ("web") or in the phone app for Android or iPhones. */
export type NativePlatform = 'web' | 'android' | 'ios';

/** The phone may delete files in "cache" at any time. Files in "data" stay. */
export type FileFolder = 'cache' | 'data';

/** The name and version of the installed phone app. */
export type AppInfo = { name: string; id: string; version: string; build: string };

/** The response to an HTTP request that the phone app has sent instead of the web view. */
export type NativeResponse = { status: number; headers: Record<string, string>; data: unknown };

/** What the pages can use of the phone. In a browser, only the preferences work. */
export interface NativeBridge {
  readonly isNative: boolean;
  readonly platform: NativePlatform;
  preferences: {
    get(key: string): Promise<string | null>;
    set(key: string, value: string): Promise<void>;
    remove(key: string): Promise<void>;
  };
  app: {
    getInfo(): Promise<AppInfo>;
    exit(): Promise<void>;
    /** Sends the application to the background, where it keeps running. Works only on Android. */
    minimize(): Promise<void>;
    /**
     * Calls the listener with each address that the phone opens in the application, until the returned function runs.
     */
    onUrlOpen(listener: (url: string) => void): () => void;
    /** Listens to Android's Back button. The listener itself must go back or leave the application. */
    onBack(listener: () => void): () => void;
  };
  /** Sets and removes cookies of another host, which the page itself can't do. */
  cookies: {
    set(address: string, cookie: { name: string; value: string; expires: string }): Promise<void>;
    remove(address: string, name: string): Promise<void>;
  };
  files: {
    /**
     * Downloads a file straight to the phone's disk. The page and the phone can only exchange text, and a film as text
     * would crash the application.
     */
    download(folder: FileFolder, path: string, address: string): Promise<void>;
    read(folder: FileFolder, path: string): Promise<ArrayBuffer>;
    remove(folder: FileFolder, path: string): Promise<void>;
    /** Removes a folder and everything in it. */
    removeFolder(folder: FileFolder, path: string): Promise<void>;
    exists(folder: FileFolder, path: string): Promise<boolean>;
    addressOf(folder: FileFolder, path: string): Promise<string>;
  };
  http: {
    /**
     * Sends a request from the phone itself, to which the web view's origin rules don't apply. A response of the type
     * "blob" arrives as base64 text, so this function can't load films, which are too large.
     */
    get(
      url: string,
      options?: { headers?: Record<string, string>; responseType?: 'text' | 'json' | 'blob' },
    ): Promise<NativeResponse>;
  };
  /** Unpacks an archive. Both parameters are file addresses, as `files.addressOf` returns them. */
  unzip(archive: string, destination: string): Promise<void>;
  /** Opens the phone's own share sheet. Rejects when the user closes the sheet. */
  share(content: { title: string; text: string; url: string; dialogTitle: string }): Promise<void>;
  /** The phone's own photo library. */
  photos: {
    getAlbums(): Promise<{ identifier: string; name: string }[]>;
    createAlbum(name: string): Promise<void>;
    /**
     * Adds a file on the phone to the library. Android rejects a file without an album. On an iPhone, such a file
     * appears only among all photos.
     */
    save(kind: 'photo' | 'video', file: { path: string; albumIdentifier?: string }): Promise<void>;
  };
  /** Opens the camera. Rejects when the user closes the camera. Without `webPath` there is no photo. */
  takePhoto(): Promise<{ webPath?: string; format: string }>;
  opener: { open(fileAddress: string, mimeType: string): Promise<void> };
  statusBar: {
    /** "DARK" means light icons on a dark background. */
    setStyle(style: 'DARK' | 'LIGHT'): Promise<void>;
    setOverlaysWebView(overlays: boolean): Promise<void>;
    setBackgroundColor(color: string): Promise<void>;
  };
  googleSignIn: {
    initialize(clientIds: { web: string; ios: string }): Promise<void>;
    /** Opens Google's own sheet. Rejects when the user closes the sheet. */
    signIn(): Promise<{ idToken: string | null }>;
  };
}
