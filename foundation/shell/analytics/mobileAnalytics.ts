// Reports to our own service when the phone app is installed, downloaded, updated, or used for a sign-up. In a
// browser, these functions send no requests.
import { useEffect, useMemo, useRef } from 'react';
import type { UserRecord } from '~/foundation/api/types';
import { getUser } from '~/foundation/api/userApi';
import { randomUuid } from '~/foundation/format/randomUuid';
import { httpClient } from '~/foundation/http/httpClient';
import { tokenStore } from '~/foundation/http/tokenStore';
import { nativeBridge } from '~/foundation/native/nativeBridge';

type DownloadType = 'apk' | 'live';
export type SignUpMethod = 'email' | 'vk' | 'google';
type UserId = number | string | null | undefined;

interface MobileAnalyticsEvent {
  distinctId: string;
  event: string;
  properties: Record<string, unknown>;
  signup_method?: SignUpMethod;
}

// Stored on the phones of all users: never rename a value.
const DEVICE_ID = 'mobile_device_id';
const FIRST_OPEN_TRACKED = 'mobile_first_open_tracked';
const LAST_VERSION_CODE = 'mobile_last_version_code';
const DOWNLOADS_TRACKED = { apk: 'mobile_apk_downloaded_tracked', live: 'mobile_live_downloaded_tracked' };

let lastReport: Promise<void> = Promise.resolve();

/** Runs reports one after another, so that two screens never report the same event twice. */
function report(failureText: string, task: () => Promise<void>): Promise<void> {
  if (!nativeBridge().isNative) return Promise.resolve();
  lastReport = lastReport.then(task).catch((error) => console.error(`[MobileAnalytics] ${failureText}:`, error));
  return lastReport;
}

/** Reports the first start of the phone app as its installation, once on each phone. */
export const trackFirstOpen = (userId?: UserId): Promise<void> =>
  report('Error tracking first open', async () => {
    const { preferences, app } = nativeBridge();
    if ((await preferences.get(FIRST_OPEN_TRACKED)) === 'true') return;
    const { build } = await app.getInfo();
    await sendEvent(userId, 'Mobile App Installed', { version_code: Number(build) });
    await preferences.set(FIRST_OPEN_TRACKED, 'true');
  });

/**
 * Reports that the phone app has downloaded an update: a new app ("apk") or only newer pages ("live"). Each version is
 * reported once for each of these types.
 */
export const trackAppDownload = (type: DownloadType, versionCode: number, userId?: UserId): Promise<void> =>
  report('Error tracking app download', async () => {
    const { preferences } = nativeBridge();
    const tracked = readVersionCodes(await preferences.get(DOWNLOADS_TRACKED[type]));
    if (tracked.includes(versionCode)) return;
    await sendEvent(userId, 'Mobile App Downloaded', { download_type: type, version_code: versionCode });
    await preferences.set(DOWNLOADS_TRACKED[type], JSON.stringify([...tracked, versionCode]));
  });

/** Reports that the phone app has changed from one version to another. */
export const trackVersionUpdate = (fromVersion: number, toVersion: number, userId?: UserId): Promise<void> =>
  report('Error tracking version update', () => sendVersionUpdate(fromVersion, toVersion, userId));

/** Reports an update if the running build is newer than the one that was last seen. */
export const trackIfUpdated = (userId?: UserId): Promise<void> =>
  report('Error checking version', async () => {
    const { preferences, app } = nativeBridge();
    const { build } = await app.getInfo();
    const lastBuild = await preferences.get(LAST_VERSION_CODE);
    const isNewer = Number(build) > Number(lastBuild);
    if (lastBuild && !isNewer) return;
    if (lastBuild) await sendVersionUpdate(Number(lastBuild), Number(build), userId);
    await preferences.set(LAST_VERSION_CODE, build);
  });

/** Reports a sign-up. Without a numeric user id nothing is sent, because only a real user can have signed up. */
export const trackSignUpCompleted = (method: SignUpMethod, userId?: UserId): Promise<void> =>
  report('Error tracking sign up completed', async () => {
    const distinctId = await findDistinctId(userId);
    if (!/^\d+$/.test(distinctId)) return;
    const { platform, app } = nativeBridge();
    const properties = {
      ...(await appProperties()),
      distribution_channel: platform === 'ios' ? 'app-store' : 'apk',
      version_code: Number((await app.getInfo()).build),
    };
    post('/mobile/analytics/signup', {
      distinctId,
      event: 'Sign Up Completed',
      properties,
      signup_method: method,
    });
  });

const sendVersionUpdate = (fromVersion: number, toVersion: number, userId: UserId) =>
  sendEvent(userId, 'Mobile App Updated', { from_version_code: fromVersion, to_version_code: toVersion });

async function sendEvent(userId: UserId, event: string, properties: Record<string, unknown>): Promise<void> {
  const distinctId = await findDistinctId(userId);
  post('/mobile/analytics', { distinctId, event, properties: { ...(await appProperties()), ...properties } });
}

/** Sends an event without waiting for the response. Ignores failures. */
function post(path: string, event: MobileAnalyticsEvent): void {
  httpClient.postData(path, event).catch(() => {});
}

async function appProperties() {
  const { platform, app } = nativeBridge();
  const { id, version } = await app.getInfo();
  return { app_id: id, app_version: version, platform };
}

/** Returns the user's id if it can be found, otherwise an id that is stored on this phone. */
async function findDistinctId(knownUserId: UserId): Promise<string> {
  const userId = knownUserId ?? (await fetchUserId().catch(() => null)) ?? (await fetchUserIdOfSession());
  return userId == null ? getDeviceId() : String(userId);
}

const fetchUserId = async (): Promise<UserId> => (await getUser())?.id;

/** Requests the user's id once more if a session is stored, because then there must be a user. */
async function fetchUserIdOfSession(): Promise<UserId> {
  if (!(await tokenStore.getToken())) return null;
  try {
    return await fetchUserId();
  } catch (error) {
    console.error('[MobileAnalytics] Failed to fetch user for distinctId:', error);
    return null;
  }
}

async function getDeviceId(): Promise<string> {
  const { preferences } = nativeBridge();
  const known = await preferences.get(DEVICE_ID);
  if (known) return known;
  const created = randomUuid();
  await preferences.set(DEVICE_ID, created);
  return created;
}

function readVersionCodes(stored: string | null): number[] {
  try {
    const codes = JSON.parse(stored ?? '[]');
    return Array.isArray(codes) ? codes : [];
  } catch {
    return [];
  }
}

/**
 * Returns functions that report events of this user. They call the functions above with the user's latest id. Also
 * sends a report if the phone app was updated since its last start.
 */
export function useMobileAnalytics(user?: UserRecord | null) {
  const latestUserId = useRef<UserId>(undefined);
  latestUserId.current = user?.id;

  useEffect(() => {
    trackIfUpdated(latestUserId.current);
  }, []);

  return useMemo(
    () => ({
      trackFirstOpen: () => trackFirstOpen(latestUserId.current),
      trackAppDownload: (type: DownloadType, versionCode: number) =>
        trackAppDownload(type, versionCode, latestUserId.current),
      trackVersionUpdate: (fromVersion: number, toVersion: number) =>
        trackVersionUpdate(fromVersion, toVersion, latestUserId.current),
      trackSignUpCompleted: (method: SignUpMethod, userId?: UserId) =>
        trackSignUpCompleted(method, userId ?? latestUserId.current),
    }),
    [],
  );
}
