/*
 * Exercises the update flow end to end: the check, the download and the install run for real
 * against a fake phone, while `getData` is mocked to play the update service. The functions under
 * test pass data through the `appUpdates` store, so a test has to check before it downloads and
 * download before it installs. Assertions read the store, the recorded requests, and the fake
 * phone's preferences, files and calls. The store, the phone and the mocked answers are shared by
 * the tests and set up anew before each one.
 */
import { createHash } from 'node:crypto';
import { beforeEach, expect, it, vi } from 'vitest';
import { httpClient } from '~/foundation/http/httpClient';
import { nativeBridge, setNativeBridge } from '~/foundation/native/nativeBridge';
import { createFakeBridge } from '~/foundation/native/testing/fakeBridge';
import type { FakePhone, FakePhoneSettings } from '~/foundation/native/testing/fakePhone';
import { appUpdates, checkForUpdates, downloadUpdate, installUpdate, MIN_CHECK_INTERVAL_MS } from './appUpdates';

const NOW = Date.UTC(2026, 0, 15);
const HOUR = MIN_CHECK_INTERVAL_MS / 6;
const NO_UPDATE = { updateAvailable: false };

/** The content of an update. It is too large for the native bridge, so the app must read the file with `fetch`. */
const contents = 'the new version'.repeat(2_000_000);
/**
 * Upper case on purpose: the app computes a lower-case hash, so downloads pass only because
 * `verify` lower-cases the expected one.
 */
const sha256 = createHash('sha256').update(contents).digest('hex').toUpperCase();

const live = { url: 'https://updates.example/bundle.zip', sha256, latestBundleId: '1700' };
const native = {
  versionName: '1.5.0',
  versionCode: 150,
  mandatory: false,
  minSdk: 24,
  publishedAt: '2026-01-10T00:00:00Z',
  apk: { url: 'https://updates.example/app.apk', sha256, sizeBytes: 15 },
};

let phone: FakePhone;
const getData = vi.spyOn(httpClient, 'getData');

/** Sets the responses to the two checks: for a live bundle and for an Android package. */
function offer({ live = null, native = null }: { live?: object | null; native?: object | null }) {
  // Chooses by path, so a test can offer both kinds at once and the code under test decides which
  // one it asks for.
  getData.mockImplementation(async (path) => {
    const latest = path.startsWith('/updates/live/check') ? live : native;
    return latest ? { updateAvailable: true, latest } : NO_UPDATE;
  });
}

/**
 * Must be taken before the first `usePhone` call, which replaces the bridge that `nativeBridge()`
 * returns.
 */
const browser = nativeBridge();

function usePhone(settings?: FakePhoneSettings) {
  // `settings` comes last, so a test that passes its own `downloads` replaces both default files.
  const bridge = createFakeBridge({ downloads: { [live.url]: contents, [native.apk.url]: contents }, ...settings });
  phone = bridge.phone;
  setNativeBridge(bridge);
}

beforeEach(() => {
  // Fakes only `Date`, so that time stands still while real timers keep working for the
  // asynchronous code.
  vi.useFakeTimers({ now: NOW, toFake: ['Date'] });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.stubGlobal('fetch', async () => Response.json({ bundleId: '1600' }));
  // `true` replaces the whole state instead of merging, so nothing remains from the previous test.
  appUpdates.setState(appUpdates.getInitialState(), true);
  // Clears only the recorded calls. The `offer({})` below replaces the behaviour, including a
  // rejection that an earlier test has set.
  getData.mockClear();
  offer({});
  usePhone();
});

it('sends no request in a browser, even if forced', async () => {
  setNativeBridge(browser);
  expect(await checkForUpdates(true)).toBe(false);
  expect(getData).not.toHaveBeenCalled();
});

// Six hours is the exact limit: 21,600,000 ms is not less than the interval, so the check runs.
// Five hours, 18,000,000 ms, is skipped unless forced.
it.each([
  { hours: 5, force: false, asks: false },
  { hours: 5, force: true, asks: true },
  { hours: 6, force: false, asks: true },
])('$hours hours after the last check (forced: $force) sends a request: $asks', async ({ hours, force, asks }) => {
  usePhone({ preferences: { last_update_check: String(NOW - hours * HOUR) } });
  expect(await checkForUpdates(force)).toBe(false);
  expect(getData.mock.calls.length > 0).toBe(asks);
  expect(phone.preferences.last_update_check).toBe(String(asks ? NOW : NOW - hours * HOUR));
});

it('sends the running bundle, the build, the application and the language', async () => {
  await checkForUpdates();
  // The order matters: the package is asked for only after the live check has found nothing.
  expect(getData.mock.calls).toEqual([
    ['/updates/live/check?bundleId=1600&vc=140'],
    ['/updates/check?vc=140&appId=example.tavrin&locale=ru'],
  ]);
});

it('never offers an Android package to an iPhone', async () => {
  usePhone({ platform: 'ios' });
  offer({ native });
  expect(await checkForUpdates()).toBe(false);
  // The one request is the live check, which runs on both platforms.
  expect(getData).toHaveBeenCalledOnce();
});

it('can check again at once after a failed check', async () => {
  getData.mockRejectedValue(new Error('No connection'));
  expect(await checkForUpdates()).toBe(false);
  expect(appUpdates.getState()).toMatchObject({ status: 'error', error: 'No connection', isModalOpen: false });
  // The time is stored only after the requests succeed, so a failure does not start the six-hour
  // wait.
  expect('last_update_check' in phone.preferences).toBe(false);
});

it('runs one check at a time', async () => {
  offer({ live });
  // The second call finds `runningCheck` set and gets the same promise, hence two equal results
  // from one request.
  expect(await Promise.all([checkForUpdates(), checkForUpdates()])).toEqual([true, true]);
  expect(getData).toHaveBeenCalledOnce();
});

it('unpacks a live update, and closes the application so that the next start uses it', async () => {
  offer({ live, native });
  await checkForUpdates();
  expect(appUpdates.getState()).toMatchObject({ updateType: 'live', status: 'idle', isModalOpen: true });

  await downloadUpdate();
  expect(appUpdates.getState()).toMatchObject({ status: 'ready', progress: 100 });
  expect(phone.calls).toEqual([
    ['CapacitorZip.unzip', { source: '/cache/pending_live_update.zip', destination: '/data/bundle_1700' }],
  ]);
  expect(phone.preferences.pending_bundle_id).toBe('1700');
  expect(phone.preferences.live_update_native_version).toBe('140');
  // The archive is deleted from the cache after unpacking.
  expect(phone.files).toEqual({});

  await installUpdate();
  expect(phone.calls.at(-1)).toEqual(['App.exitApp']);
});

// Each case fails before `unzip`. The id and the address are refused before anything is
// downloaded, the missing file fails during the download, and the wrong hash fails after it.
it.each([
  ['a wrong hash', { ...live, sha256: '00' }, 'Bundle verification failed'],
  [
    'an id that contains a path to another folder',
    { ...live, latestBundleId: '/../../shared_prefs' },
    'Bundle id is not valid',
  ],
  ['an unencrypted download', { ...live, url: 'http://updates.example/bundle.zip' }, /https/],
  [
    'a missing file',
    { ...live, url: 'https://updates.example/gone' },
    'Failed to download bundle: Error downloading file',
  ],
])('refuses a live update with %s', async (_, update, error) => {
  offer({ live: update });
  await checkForUpdates();
  await downloadUpdate();
  expect(appUpdates.getState().status).toBe('error');
  expect(appUpdates.getState().error).toMatch(error);
  expect(phone.calls).toEqual([]);
  expect('pending_bundle_id' in phone.preferences).toBe(false);
});

it('downloads a package once and opens it', async () => {
  offer({ native });
  await checkForUpdates();
  await downloadUpdate();
  expect(phone.files['cache/update.apk']).toBe(contents);

  // Forced, because the clock has not moved since the first check and an unforced one would be
  // skipped. The stored version 150 and the cached file together give 'ready'.
  await checkForUpdates(true);
  expect(appUpdates.getState().status).toBe('ready');

  await installUpdate();
  expect(phone.calls).toEqual([
    [
      'FileOpener.open',
      { filePath: 'file:///cache/update.apk', contentType: 'application/vnd.android.package-archive' },
    ],
  ]);
  // Once the installer has opened, the note is removed, so a later check offers the download
  // again.
  expect('downloaded_apk_version' in phone.preferences).toBe(false);
});

it('starts a broken download again', async () => {
  // The app has noted that version 150 is downloaded, but the phone has deleted the package from its cache.
  usePhone({ preferences: { downloaded_apk_version: '150' } });
  offer({ native });
  await checkForUpdates();
  const { 'Filesystem.downloadFile': downloadWhole } = phone.methods;
  phone.methods['Filesystem.downloadFile'] = () => {
    // Leaves half a file behind, as an interrupted download can.
    phone.files['cache/update.apk'] = 'the new';
    throw new Error('unexpected end of stream');
  };
  await downloadUpdate();
  expect(appUpdates.getState()).toMatchObject({ status: 'error', error: 'Download failed: unexpected end of stream' });

  await checkForUpdates(true);
  // The file exists, but the note of version 150 was removed before the download began, so the
  // half package does not count as downloaded.
  expect(appUpdates.getState().status).toBe('idle');
  Object.assign(phone.methods, { 'Filesystem.downloadFile': downloadWhole });
  await downloadUpdate();
  expect(appUpdates.getState().status).toBe('ready');
  expect(phone.files['cache/update.apk']).toBe(contents);
});

it('deletes a package with a wrong hash', async () => {
  // The older file is removed before the download, and the new one after its hash fails, so the
  // cache ends up empty.
  usePhone({ files: { 'cache/update.apk': 'older' } });
  offer({ native: { ...native, apk: { ...native.apk, sha256: '00' } } });
  await checkForUpdates();
  await downloadUpdate();
  expect(appUpdates.getState()).toMatchObject({ status: 'error', error: 'Verification failed: Hash mismatch' });
  expect(phone.files).toEqual({});
});

// Only a message that matches `permission` or `Unknown Sources` is handled inside `openPackage`,
// which then goes on to remove the note. Other failures are thrown again before that step, so the
// package stays marked as downloaded.
it.each([
  ['Missing permission to install', 'error_allow_unknown_sources', false],
  ['Activity not found', 'error_install_failed', true],
])('tells the user why a package did not open: %s', async (message, error, keepsPackage) => {
  offer({ native });
  await checkForUpdates();
  await downloadUpdate();
  phone.methods['FileOpener.open'] = () => {
    throw new Error(message);
  };
  await installUpdate();
  // The status stays 'ready' because a failed install sets only the error.
  expect(appUpdates.getState()).toMatchObject({ status: 'ready', error });
  expect('downloaded_apk_version' in phone.preferences).toBe(keepsPackage);
});
