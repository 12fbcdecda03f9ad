export type NativePlatform = 'web' | 'android' | 'ios';

/** Where a file lies: "cache" may be emptied by the phone at any time, "data" stays. */
export type FileFolder = 'cache' | 'data';

export type AppInfo = { name: string; id: string; version: string; build: string };

export type NativeResponse = { status: number; headers: Record<string, string>; data: unknown };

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
    /** Goes on in the background, as any application does whose user leaves it. */
    minimize(): Promise<void>;
    /** Reports every address that the phone hands to the application, until the returned function is called. */
    onUrlOpen(listener: (url: string) => void): () => void;
    /** Android's Back button. Whoever listens has to go back, or to leave, by himself. */
    onBack(listener: () => void): () => void;
  };
  /** The cookies of another host, which the page can't write. */
  cookies: {
    set(address: string, cookie: { name: string; value: string; expires: string }): Promise<void>;
    remove(address: string, name: string): Promise<void>;
  };
  files: {
    /** Straight to the phone's disk: only texts cross the bridge, and a film as a text takes the application down. */
    download(folder: FileFolder, path: string, address: string): Promise<void>;
    read(folder: FileFolder, path: string): Promise<ArrayBuffer>;
    remove(folder: FileFolder, path: string): Promise<void>;
    /** Removes a folder with all that lies in it. */
    removeFolder(folder: FileFolder, path: string): Promise<void>;
    exists(folder: FileFolder, path: string): Promise<boolean>;
    addressOf(folder: FileFolder, path: string): Promise<string>;
  };
  http: {
    /** A request of the phone itself, free of the web view's origin rules. A "blob" answers with base64 text: no films. */
    get(
      url: string,
      options?: { headers?: Record<string, string>; responseType?: 'text' | 'json' | 'blob' },
    ): Promise<NativeResponse>;
  };
  /** Both places are file addresses, as `files.addressOf` gives them. */
  unzip(archive: string, destination: string): Promise<void>;
  /** Opens the phone's own share sheet. Rejects when the user closes it. */
  share(content: { title: string; text: string; url: string; dialogTitle: string }): Promise<void>;
  /** The phone's own photo library. */
  photos: {
    getAlbums(): Promise<{ identifier: string; name: string }[]>;
    createAlbum(name: string): Promise<void>;
    /** Takes in a file of the phone. Without an album it lands among all the others. */
    save(kind: 'photo' | 'video', file: { path: string; albumIdentifier?: string }): Promise<void>;
  };
  /** Opens the camera. Rejects when the user closes it; without an address there is no photo. */
  takePhoto(): Promise<{ webPath?: string; format: string }>;
  opener: { open(fileAddress: string, mimeType: string): Promise<void> };
  statusBar: {
    /** "DARK" means light signs for a dark background. */
    setStyle(style: 'DARK' | 'LIGHT'): Promise<void>;
    setOverlaysWebView(overlays: boolean): Promise<void>;
    setBackgroundColor(color: string): Promise<void>;
  };
  googleSignIn: {
    initialize(clientIds: { web: string; ios: string }): Promise<void>;
    /** Opens Google's own sheet. Rejects when the user closes it. */
    signIn(): Promise<{ idToken: string | null }>;
  };
}
