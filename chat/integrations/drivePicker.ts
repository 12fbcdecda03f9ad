// Opens Google's dialogs, in which the user chooses a file from Google Drive or signs in. Only the needed parts of
// Google's interface have types here.
import { appConfig } from '~/foundation/config/appConfig';

/** A file that the user has chosen from Google Drive. */
export interface DriveFile {
  /**
   * These names are those of the documents in the picker's answer, because `pick` passes on
   * `docs[0]` unchanged; a field renamed only here would be undefined at run time.
   */
  id: string;
  name: string;
  mimeType: string;
}

/** Opens Google's dialogs: `pick` lets the user choose a file from Google Drive, and `signIn` a Google account. */
export interface DrivePicker {
  /** Resolves with undefined if the user cancels. */
  pick: (accessToken: string) => Promise<DriveFile | undefined>;
  /** Resolves with a token for the chosen account, or with undefined if that fails. */
  signIn: () => Promise<string | undefined>;
}

const { GOOGLE_APP_ID, GOOGLE_CLIENT_ID, GOOGLE_DEVELOPER_KEY } = appConfig;
/**
 * Creates `gapi`, which in turn loads the picker.
 */
const API_SCRIPT = 'https://apis.google.com/js/api.js';
/**
 * Creates `google.accounts`, which only signing in needs, so it isn't loaded for the picker.
 */
const IDENTITY_SCRIPT = 'https://accounts.google.com/gsi/client';
const READ_ONLY = 'https://www.googleapis.com/auth/drive.readonly';

/**
 * The view shows only these types, joined with commas as Google expects. The last two are Google's
 * own documents and spreadsheets.
 */
const READABLE_TYPES = [
  'application/pdf',
  'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  'text/plain',
  'application/vnd.google-apps.document',
  'application/vnd.google-apps.spreadsheet',
];

interface DocumentsView {
  setMimeTypes(types: string): DocumentsView;
  setSelectFolderEnabled(isEnabled: boolean): DocumentsView;
}

interface PickerBuilder {
  enableFeature(feature: string): PickerBuilder;
  setAppId(id: string): PickerBuilder;
  setOAuthToken(token: string): PickerBuilder;
  setDeveloperKey(key: string): PickerBuilder;
  addView(view: DocumentsView): PickerBuilder;
  /**
   * Called for several actions in the life of one picker; `docs` is there only when files have
   * been picked.
   */
  setCallback(callback: (answer: { action: string; docs?: DriveFile[] }) => void): PickerBuilder;
  build(): { setVisible(isVisible: boolean): void };
}

interface TokenRequest {
  client_id: string;
  scope: string;
  callback: (answer: { access_token?: string }) => void;
  /**
   * For failures outside of the token's answer, such as a window that was blocked or closed.
   */
  error_callback: () => void;
}

/** The global objects that Google's scripts create. */
interface GoogleGlobals {
  gapi: { load: (module: string, outcome: { callback: () => void; onerror: () => void }) => void };
  google: {
    picker: {
      Feature: { NAV_HIDDEN: string; SUPPORT_DRIVES: string };
      DocsView: new () => DocumentsView;
      PickerBuilder: new () => PickerBuilder;
    };
    accounts: {
      oauth2: { initTokenClient: (request: TokenRequest) => { requestAccessToken(options: { prompt: string }): void } };
    };
  };
}

/**
 * The cast promises more than is there at first: each object exists only after its script has
 * loaded, so await `loadScript` before reading it.
 */
const globals = () => window as unknown as GoogleGlobals;

/**
 * Holds one promise for each address, pending or fulfilled, so that calls at the same time share
 * one script element.
 */
const scripts = new Map<string, Promise<void>>();

function loadScript(address: string): Promise<void> {
  const known = scripts.get(address);
  if (known) return known;
  const loading = new Promise<void>((resolve, reject) => {
    const script = document.createElement('script');
    script.src = address;
    script.onload = () => resolve();
    script.onerror = () => {
      // Forgetting the failed load lets the next call try again; otherwise it would get the same
      // rejected promise until the page is reloaded.
      scripts.delete(address);
      script.remove();
      reject(new Error(`Not loaded: ${address}`));
    };
    document.head.append(script);
  });
  // The load and error events come later than this line, so a failure finds its entry and can
  // delete it.
  scripts.set(address, loading);
  return loading;
}

async function loadPicker(): Promise<GoogleGlobals['google']['picker']> {
  await loadScript(API_SCRIPT);
  // The first script brings only a loader; `google.picker` exists once this module has arrived.
  await new Promise<void>((resolve, reject) => {
    globals().gapi.load('picker', { callback: resolve, onerror: () => reject(new Error('Not loaded: the picker')) });
  });
  return globals().google.picker;
}

export const googleDrivePicker: DrivePicker = {
  async pick(accessToken) {
    const { DocsView, Feature, PickerBuilder } = await loadPicker();
    const view = new DocsView().setMimeTypes(READABLE_TYPES.join(',')).setSelectFolderEnabled(false);
    // The promise stays pending while the dialog is open, and the callback settles it.
    return new Promise((resolve, reject) => {
      const picker = new PickerBuilder()
        .enableFeature(Feature.NAV_HIDDEN)
        .enableFeature(Feature.SUPPORT_DRIVES)
        .setAppId(GOOGLE_APP_ID)
        .setOAuthToken(accessToken)
        .setDeveloperKey(GOOGLE_DEVELOPER_KEY)
        .addView(view)
        .setCallback(({ action, docs = [] }) => {
          // One file is attached at a time, so only the first counts. An answer without documents
          // gives undefined, just like cancelling.
          if (action === 'picked') resolve(docs[0]);
          if (action === 'cancel') resolve(undefined);
          // Other actions, such as the one that reports the picker as loaded, leave the promise
          // pending.
          if (action !== 'error') return;
          // `picker` is already assigned here, because an answer comes only after it is shown.
          // Hiding it clears the page for the sign-in, which the rejection below sets off in
          // `attachFromDrive`.
          picker.setVisible(false);
          reject(new Error('The picker has failed'));
        })
        .build();
      picker.setVisible(true);
    });
  },

  async signIn() {
    await loadScript(IDENTITY_SCRIPT);
    // Has no `reject`: a refused or failed sign-in resolves with undefined, and the caller then
    // reports the picker's earlier failure. Only a script that doesn't load makes `signIn` reject.
    return new Promise((resolve) => {
      globals()
        .google.accounts.oauth2.initTokenClient({
          client_id: GOOGLE_CLIENT_ID,
          scope: READ_ONLY,
          // An answer without a token, as after refused access, also ends as undefined.
          callback: ({ access_token }) => resolve(access_token),
          error_callback: () => resolve(undefined),
        })
        .requestAccessToken({ prompt: 'select_account' });
    });
  },
};
