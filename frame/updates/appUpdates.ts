// Updates the phone app: its pages as a "live" bundle, its native part as an Android package.
import { create } from 'zustand';
import { fetchText } from '~/foundation/http/fetchText';
import { httpClient } from '~/foundation/http/httpClient';
import { errorMessageOf } from '~/foundation/http/httpError';
import { nativeBridge } from '~/foundation/native/nativeBridge';
import { currentLanguage, translate } from '~/foundation/shell/language';

/** How far the check for an update of the phone app, or its download, has come. */
export type UpdateStatus = 'idle' | 'checking' | 'downloading' | 'ready' | 'error';
/** The kind of an update: 'live' replaces the pages of the phone app, 'native' installs a new Android package. */
export type UpdateType = 'live' | 'native';

/**
 * The details of an update, as the update sheet shows them. For an Android package, they come from the service. For a
 * live update, `describeLiveUpdate` creates them.
 */
export interface UpdateInfo {
  versionName: string;
  versionCode: number;
  mandatory: boolean;
  minSdk: number;
  publishedAt: string;
  notes?: string;
  apk: { url: string; sha256: string; sizeBytes: number };
}

interface LiveUpdateInfo {
  url: string;
  sha256: string;
  latestBundleId: string;
}

interface UpdateCheckResult<Latest> {
  updateAvailable: boolean;
  latest?: Latest | null;
}

interface AppUpdates {
  status: UpdateStatus;
  updateInfo: UpdateInfo | null;
  updateType: UpdateType | null;
  liveUpdate: LiveUpdateInfo | null;
  /** The progress of the update, from 0 to 100. It grows in a few fixed steps, for example after the download. */
  progress: number;
  error: string | null;
  isModalOpen: boolean;
  /**
   * True once the user has started a check for updates. From then on, an update is offered at once, even if the user is
   * busy.
   */
  isAskedFor: boolean;
}

/** Six hours. At its start, the phone app skips the check for updates if the last check is more recent than this. */
export const MIN_CHECK_INTERVAL_MS = 21_600_000;

/** Keys in the phone's preferences. They must stay, because the native application reads and writes some of them. */
const PREFERENCES = {
  lastCheck: 'last_update_check',
  currentBundle: 'current_bundle_id',
  pendingBundle: 'pending_bundle_id',
  liveUpdateBuild: 'live_update_native_version',
  downloadedPackage: 'downloaded_apk_version',
} as const;

const BUNDLE_ARCHIVE = 'pending_live_update.zip';
const PACKAGE_FILE = 'update.apk';
const PACKAGE_TYPE = 'application/vnd.android.package-archive';

/**
 * The state of the phone app's current update, on Android phones and on iPhones. Components get it from
 * `useAndroidUpdates`.
 */
export const appUpdates = create<AppUpdates>(() => ({
  status: 'idle',
  updateInfo: null,
  updateType: null,
  liveUpdate: null,
  progress: 0,
  error: null,
  isModalOpen: false,
  isAskedFor: false,
}));

const { getState, setState } = appUpdates;

/** Opens or closes the sheet that offers the update. */
export const setIsModalOpen = (isModalOpen: boolean): void => setState({ isModalOpen });

let runningCheck: Promise<boolean> | null = null;

/**
 * Asks the service for an update. If there is one, offers it to the user and returns true. Returns false without a
 * request if the last check was less than six hours ago, unless `force` is true.
 */
export async function checkForUpdates(force = false): Promise<boolean> {
  if (!nativeBridge().isNative) return false;
  if (force) setState({ isAskedFor: true });
  if (getState().status === 'downloading') {
    if (force) setIsModalOpen(true);
    return true;
  }
  if (!force && (await wasCheckedRecently())) return false;

  runningCheck ??= askForUpdates().finally(() => {
    runningCheck = null;
  });
  return runningCheck;
}

async function wasCheckedRecently(): Promise<boolean> {
  const lastCheck = await nativeBridge().preferences.get(PREFERENCES.lastCheck);
  return lastCheck !== null && Date.now() - Number(lastCheck) < MIN_CHECK_INTERVAL_MS;
}

async function askForUpdates(): Promise<boolean> {
  const { app, platform, preferences } = nativeBridge();
  const startedAt = Date.now();
  setState({ status: 'checking', error: null });
  try {
    const [bundleId, info] = await Promise.all([runningBundleId(), app.getInfo()]);
    const build = Number.parseInt(info.build, 10);

    const liveUpdate = await findLiveUpdate(bundleId, build);
    // Only Android lets an application install packages.
    const update = !liveUpdate && platform === 'android' ? await findNativeUpdate(build, info.id) : null;

    if (liveUpdate) {
      const updateInfo = describeLiveUpdate(info.version, build, startedAt);
      setState({ status: 'idle', updateType: 'live', liveUpdate, updateInfo, isModalOpen: true });
    } else if (update) {
      const status = (await isPackageDownloaded(update.versionCode)) ? 'ready' : 'idle';
      setState({ status, updateType: 'native', liveUpdate: null, updateInfo: update, isModalOpen: true });
    } else {
      setState({ status: 'idle', updateInfo: null });
    }
    await preferences.set(PREFERENCES.lastCheck, String(startedAt));
    return Boolean(liveUpdate || update);
  } catch (failure) {
    fail('Update check failed', failure, 'Check failed');
    return false;
  }
}

async function runningBundleId(): Promise<string> {
  const current = await nativeBridge().preferences.get(PREFERENCES.currentBundle);
  return current || (await shippedBundleId()) || 'builtin';
}

/**
 * Returns the id of the bundle that the application was installed with. The build writes this id into a file beside the
 * pages.
 */
async function shippedBundleId(): Promise<string | null> {
  try {
    return JSON.parse(await fetchText('/bundle-info.json', { cache: 'no-store' })).bundleId;
  } catch {
    return null;
  }
}

async function findLiveUpdate(bundleId: string, build: number): Promise<LiveUpdateInfo | null> {
  const query = new URLSearchParams({ bundleId, vc: String(build) });
  const answer = await httpClient.getData<UpdateCheckResult<LiveUpdateInfo>>(`/updates/live/check?${query}`);
  return (answer.updateAvailable && answer.latest) || null;
}

async function findNativeUpdate(build: number, appId: string): Promise<UpdateInfo | null> {
  const query = new URLSearchParams({ vc: String(build) });
  if (appId) query.set('appId', appId);
  if (currentLanguage()) query.set('locale', currentLanguage());
  const answer = await httpClient.getData<UpdateCheckResult<UpdateInfo>>(`/updates/check?${query}`);
  return (answer.updateAvailable && answer.latest) || null;
}

/**
 * Describes a live bundle for the update sheet. A bundle has no version of its own, so the sheet shows the installed
 * one.
 */
const describeLiveUpdate = (versionName: string, versionCode: number, checkedAt: number): UpdateInfo => ({
  versionName,
  versionCode,
  mandatory: false,
  minSdk: 0,
  publishedAt: new Date(checkedAt).toISOString(),
  apk: { url: '', sha256: '', sizeBytes: 0 },
});

async function isPackageDownloaded(versionCode: number): Promise<boolean> {
  const { files, preferences } = nativeBridge();
  try {
    const downloaded = await preferences.get(PREFERENCES.downloadedPackage);
    return Number(downloaded) === versionCode && (await files.exists('cache', PACKAGE_FILE));
  } catch {
    return false;
  }
}

/** Downloads and verifies the update that is offered. */
export async function downloadUpdate(): Promise<void> {
  const { updateType, liveUpdate, updateInfo } = getState();
  if (updateType === 'live' && liveUpdate) await downloadBundle(liveUpdate);
  else if (updateInfo) await downloadPackage(updateInfo);
}

async function downloadBundle({ url, sha256, latestBundleId }: LiveUpdateInfo): Promise<void> {
  const { app, files, preferences, unzip } = nativeBridge();
  setState({ status: 'downloading', progress: 10, error: null });
  try {
    // The id becomes the name of a folder, so it must not contain a path to another place.
    if (!/^[A-Za-z0-9_-]+$/.test(latestBundleId)) throw new Error('Bundle id is not valid');
    const folder = `bundle_${latestBundleId}`;
    await download(url, BUNDLE_ARCHIVE, 'Failed to download bundle: ');
    setState({ progress: 50 });
    await verify(BUNDLE_ARCHIVE, sha256, 'Bundle verification failed');
    setState({ progress: 70 });

    // Removes the files of an earlier attempt. If the phone app is closed before the new files are complete, its next
    // start must not use this folder.
    await preferences.remove(PREFERENCES.pendingBundle);
    await files.removeFolder('data', folder).catch(ignore);
    await unzip(await files.addressOf('cache', BUNDLE_ARCHIVE), await files.addressOf('data', folder));
    setState({ progress: 90 });

    const { build } = await app.getInfo();
    await preferences.set(PREFERENCES.liveUpdateBuild, build);
    await preferences.set(PREFERENCES.pendingBundle, latestBundleId);
    await files.remove('cache', BUNDLE_ARCHIVE).catch(ignore);
    setState({ progress: 100, status: 'ready' });
  } catch (failure) {
    fail('Live update failed', failure, 'Live update failed');
  }
}

async function downloadPackage({ versionCode, apk }: UpdateInfo): Promise<void> {
  const { preferences } = nativeBridge();
  if (await isPackageDownloaded(versionCode)) {
    setState({ status: 'ready', progress: 100 });
    return;
  }
  setState({ status: 'downloading', progress: 10, error: null });
  try {
    // If the application is closed during the download, half a package may remain. That half must not count as
    // downloaded.
    await preferences.remove(PREFERENCES.downloadedPackage);
    await download(apk.url, PACKAGE_FILE, 'Download failed: ');
    setState({ progress: 70 });
    await verify(PACKAGE_FILE, apk.sha256, 'Verification failed: Hash mismatch');
    setState({ progress: 90 });

    await preferences.set(PREFERENCES.downloadedPackage, String(versionCode));
    setState({ progress: 100, status: 'ready' });
  } catch (failure) {
    fail('Download/Verify failed', failure, 'Download failed');
  }
}

async function download(url: string, path: string, failureText: string): Promise<void> {
  if (!url.startsWith('https://')) throw new Error('Updates are taken from https addresses only');
  const { files } = nativeBridge();
  await files.remove('cache', path).catch(ignore);
  try {
    await files.download('cache', path, url);
  } catch (failure) {
    throw new Error(failureText + (messageOf(failure) ?? ''));
  }
}

/** Compares the file's hash with the expected one. If they differ, deletes the file and throws. */
async function verify(path: string, expected: string, failureText: string): Promise<void> {
  const { files } = nativeBridge();
  const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', await files.read('cache', path)));
  const hex = Array.from(digest, (byte) => byte.toString(16).padStart(2, '0')).join('');
  if (hex === expected.toLowerCase()) return;
  await files.remove('cache', path);
  throw new Error(failureText);
}

/**
 * Installs the downloaded update. For an Android package, opens the phone's installer. For a live update, only closes
 * the phone app: the new version runs when the user opens it again.
 */
export async function installUpdate(): Promise<void> {
  setState({ error: null });
  try {
    await (getState().updateType === 'live' ? reloadApp() : openPackage());
  } catch (failure) {
    console.error('Failed to install the update', failure);
    setState({ error: translate('common:error_install_failed') });
  }
}

async function openPackage(): Promise<void> {
  const { files, opener, preferences } = nativeBridge();
  try {
    await opener.open(await files.addressOf('cache', PACKAGE_FILE), PACKAGE_TYPE);
  } catch (failure) {
    if (!/permission|Unknown Sources/.test(messageOf(failure) ?? '')) throw failure;
    setState({ error: translate('common:error_allow_unknown_sources') });
  }
  await preferences.remove(PREFERENCES.downloadedPackage);
}

/**
 * Closes the phone app, because the native part starts a new bundle only at the next launch. In a browser, reloads the
 * page.
 */
export async function reloadApp(): Promise<void> {
  const { app, isNative } = nativeBridge();
  if (isNative) await app.exit();
  else window.location.reload();
}

function fail(logText: string, failure: unknown, fallback: string): void {
  console.error(logText, failure);
  setState({ status: 'error', error: messageOf(failure) ?? fallback });
}

const messageOf = (failure: unknown): string | undefined =>
  errorMessageOf(failure) ?? ((failure instanceof Error && failure.message) || undefined);

const ignore = () => {};

const actions = { setIsModalOpen, checkForUpdates, downloadUpdate, installUpdate, reloadApp };

/** The state of the phone app's updates, and the functions that control them. */
export type AppUpdateState = AppUpdates & typeof actions;

/** Returns the state of the phone app's updates, and the functions that control them. Also used on iPhones. */
export const useAndroidUpdates = (): AppUpdateState => ({ ...appUpdates(), ...actions });
