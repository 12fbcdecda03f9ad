// Remembers to which user this page belongs: the first user whom it has shown since it was loaded. Everything in the
// page's memory is this user's, and so are the personal entries in the browser's storage. When another user signs in,
// here or in another browser tab, the page reloads before it shows or sends anything in the wrong name.
import { getCookie } from '~/foundation/config/cookieStore';
import { PERSONAL_KEY_PREFIXES, storageKeys, UNSENT_KEY_PREFIXES } from '~/foundation/config/storageKeys';
import { sleep } from '~/foundation/format/sleep';
import { nativeBridge } from '~/foundation/native/nativeBridge';
import { localStore, type PageStorage, sessionStore } from '~/foundation/native/storage';
import { HttpError, isSignedOutError } from './httpError';

let ownerId: number | undefined;
/** The session token that the cookie had when the client last asked the service who is signed in. */
let ownerSession: string | null = null;

/**
 * Returns the session token from the cookie, or null if there is no cookie. On phones, the user may be signed in even
 * then, because a phone can lose the cookie.
 */
export const currentSession = (): string | null => getCookie('token');

/**
 * Tells whether somebody has signed in since the client last asked the service who is signed in: the same user again,
 * or another one. Always false while the page doesn't belong to a user yet.
 */
export function hasNewSession(): boolean {
  const session = currentSession();
  return ownerId !== undefined && session !== null && session !== ownerSession;
}

/**
 * Tells whether the session cookie of this page's user is gone, usually because the user has signed out. A phone can
 * also lose the cookie, so call `tokenStore.getToken` first, which restores it.
 */
export const hasSessionEnded = (): boolean => ownerSession !== null && currentSession() === null;

/** Tells whether the last user has signed out, in any browser tab, and nobody has signed in since. */
export const hasOwnerSignedOut = (): boolean => localStore.getItem(storageKeys.IS_SIGNED_OUT) !== null;

/**
 * Tells whether the browser's storage still belongs to this page's user. In another browser tab, this user may have
 * signed out or another user may have signed in, and this page may not have noticed yet.
 */
export const isStorageOwnedByPage = (): boolean =>
  ownerId === undefined ||
  (!hasOwnerSignedOut() && [null, String(ownerId)].includes(localStore.getItem(storageKeys.PAGE_OWNER)));

/**
 * Returns the user from the response to GET /user. Sometimes a proxy responds instead of the service, for example with a
 * maintenance page or with "404 page not found". Such a response says nothing about the user, so it counts as status 502.
 */
export async function requireUser<User extends { id: number }>(response: Promise<User>): Promise<User> {
  const user: User | null | undefined = await response.catch((failure: HttpError) => {
    const isFromService = failure.isAnswered && typeof failure.payload === 'object';
    if (failure.statusCode !== 404 || isFromService) throw failure;
    return undefined;
  });
  if (!user?.id) throw new HttpError(502, user);
  return user;
}

/**
 * Stores that this page belongs to the user, and deletes the personal entries that an earlier user has left in the
 * browser's storage. Must be called each time the user's record has been loaded, before the page shows the record. If
 * the page already belongs to another user, it reloads, and the promise never resolves.
 */
export async function claimPage(userId: number, session: string | null): Promise<void> {
  if (ownerId !== undefined && userId !== ownerId) return reloadPage();
  // A signed-in user has no unfinished sign-up. If the entry stayed, the next visitor would continue this sign-up.
  sessionStore.removeItem(storageKeys.SIGN_UP);
  const isFirst = ownerId === undefined;
  ownerId = userId;
  ownerSession = session;
  // The user may have signed out before this response arrived. Then the entry about the sign-out must stay.
  if (!hasSessionEnded()) localStore.removeItem(storageKeys.IS_SIGNED_OUT);
  if (isFirst) await takeOverStorage(String(userId));
}

let check: Promise<void> | undefined;

/**
 * If there is a new session, asks the service who has signed in. Must be called before a request is sent. Never
 * resolves if it is another user than this page's, because the page then reloads.
 */
export async function confirmPageOwner(askWhoIsThere: () => Promise<{ id: number }>): Promise<void> {
  while (hasNewSession()) {
    check ??= checkSession(askWhoIsThere).finally(() => {
      check = undefined;
    });
    await check;
  }
}

async function checkSession(askWhoIsThere: () => Promise<{ id: number }>): Promise<void> {
  const session = currentSession();
  try {
    await claimPage((await requireUser(askWhoIsThere())).id, session);
  } catch (failure) {
    if (!isSignedOutError(failure)) throw failure;
    // Nobody is signed in. The request may be sent, because the service will refuse it for the same reason.
    ownerSession = session;
  }
}

/**
 * Hides and reloads the page. The storage is cleaned up after the reload, because the page may still write into it
 * until then.
 */
export async function reloadPage(): Promise<never> {
  document.documentElement.hidden = true;
  // During a sign-out in this browser tab, the user's unsent work must be deleted before the reload. Another browser tab
  // can cause the reload as soon as the session cookie is gone, when `signOut` may still wait for the response.
  if (isSigningOut && currentSession() === null) void cleanUpAfterSignOut();
  if (runningCleanUp) await runningCleanUp;
  window.location.reload();
  return new Promise(() => {});
}

async function takeOverStorage(userId: string): Promise<void> {
  const earlierId = localStore.getItem(storageKeys.PAGE_OWNER);
  // Each browser tab has its own session storage. It may still belong to an earlier user when the local storage already
  // has a new owner.
  for (const storage of [localStore, sessionStore]) claimStorage(storage, userId);
  if (earlierId && earlierId !== userId) await swapGiftCodes(earlierId, userId);
}

function claimStorage(storage: PageStorage, userId: string): void {
  const earlierId = storage.getItem(storageKeys.PAGE_OWNER);
  if (earlierId === userId) return;
  if (earlierId) removeEntries(storage, PERSONAL_KEY_PREFIXES);
  storage.setItem(storageKeys.PAGE_OWNER, userId);
}

function removeEntries(storage: PageStorage, starts: readonly string[]): void {
  const isMeant = (key: string) => starts.some((start) => key.startsWith(start));
  storage.keys().filter(isMeant).forEach(storage.removeItem);
}

/** Deletes the user's entries from the session storage of this browser tab. */
export const clearPersonalSessionStorage = (): void => removeEntries(sessionStore, PERSONAL_KEY_PREFIXES);

/** Tells whether the session storage of this browser tab belongs to a user who has signed out. */
export const isBrowserTabOfSignedOutUser = (): boolean =>
  currentSession() === null && sessionStore.getItem(storageKeys.PAGE_OWNER) !== null;

/**
 * Deletes the signed-out user's entries and id from the session storage of this browser tab. Entries that a visitor
 * writes from now on are kept for the user who signs in next.
 */
export function releaseBrowserTab(): void {
  if (!isBrowserTabOfSignedOutUser()) return;
  clearPersonalSessionStorage();
  sessionStore.removeItem(storageKeys.PAGE_OWNER);
}

/**
 * After a sign-out in any browser tab, deletes the user's entries from the session storage of this one. Runs each time
 * the page is loaded, because another browser tab can't clear this session storage.
 */
export function releaseBrowserTabAfterSignOut(): void {
  if (hasOwnerSignedOut()) releaseBrowserTab();
}

/** These functions delete unsent work from stores that also hold other entries, such as orders in progress. */
const signOutCleanUps: (() => Promise<unknown>)[] = [];

/** Registers a function that runs after each sign-out and deletes the user's unsent work. */
export function onSignOut(forgetUnsent: () => Promise<unknown>): void {
  signOutCleanUps.push(forgetUnsent);
  // The page that has signed the user out may have been closed too early, or another browser tab may have stored a draft
  // at the same moment. So each page that opens after a sign-out deletes what is left.
  if (hasOwnerSignedOut()) void forgetUnsent();
}

/** Limits how long a sign-out waits for the clean-ups, because a browser's database may never respond. */
const MAX_CLEAN_UP_MS = 2000;

let runningCleanUp: Promise<unknown> | undefined;

/** True while this browser tab asks the service to end the session. */
let isSigningOut = false;

/**
 * Cleans up if the user closes the browser tab before the sign-out is done. The page may also close because it reloads
 * for another user, who has signed in in another browser tab. This user's unsent work must stay.
 */
function cleanUpClosedPage(): void {
  if (isStorageOwnedByPage()) void cleanUpAfterSignOut();
}

/** Runs the requests that end the session. If the page must reload meanwhile, `reloadPage` cleans up first. */
export async function runSignOut(endSession: () => Promise<void>): Promise<void> {
  isSigningOut = true;
  window.addEventListener('pagehide', cleanUpClosedPage);
  await endSession().finally(() => {
    isSigningOut = false;
    window.removeEventListener('pagehide', cleanUpClosedPage);
  });
}

/**
 * Removes the user's unsent work from the browser after a sign-out. From now on, browser tabs that still show this user
 * store no more drafts.
 */
export async function cleanUpAfterSignOut(): Promise<void> {
  localStore.setItem(storageKeys.IS_SIGNED_OUT, 'true');
  removeEntries(localStore, UNSENT_KEY_PREFIXES);
  const forgotten = Promise.allSettled(signOutCleanUps.map((forgetUnsent) => forgetUnsent()));
  runningCleanUp = Promise.race([forgotten, sleep(MAX_CLEAN_UP_MS)]);
  await runningCleanUp;
}

/**
 * Puts aside the codes of the gifts that the earlier user has bought, until that user signs in again, because the codes
 * are paid for. Restores the new user's own codes, if they were put aside before.
 */
async function swapGiftCodes(earlierId: string, userId: string): Promise<void> {
  await movePreference(storageKeys.GIFT_CODE, `${storageKeys.GIFT_CODE}_${earlierId}`);
  await movePreference(`${storageKeys.GIFT_CODE}_${userId}`, storageKeys.GIFT_CODE);
}

async function movePreference(from: string, to: string): Promise<void> {
  const { preferences } = nativeBridge();
  const value = await preferences.get(from);
  if (value === null) return;
  await preferences.set(to, value);
  await preferences.remove(from);
}
