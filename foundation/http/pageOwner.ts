// Whose page this is: the first user's that it has shown. All that the page remembers is his, and so are the personal
// entries in the browser's storage. When somebody else has signed in, here or in another tab, the document loads anew
// before anything is shown or sent in the wrong name.
import { getCookie } from '~/foundation/config/cookieStore';
import { PERSONAL_KEY_PREFIXES, storageKeys, UNSENT_KEY_PREFIXES } from '~/foundation/config/storageKeys';
import { sleep } from '~/foundation/format/sleep';
import { nativeBridge } from '~/foundation/native/nativeBridge';
import { localStore, type PageStorage, sessionStore } from '~/foundation/native/storage';
import { isSignedOutError } from './httpError';

let ownerId: number | undefined;
/** The session in which the owner was seen last. */
let ownerSession: string | null = null;

export const currentSession = (): string | null => getCookie('token');

/** Someone has signed in since: the same person again, or another. */
export function hasNewSession(): boolean {
  const session = currentSession();
  return ownerId !== undefined && session !== null && session !== ownerSession;
}

/** The owner has signed out, here or in another window. */
export const hasSessionEnded = (): boolean => ownerSession !== null && currentSession() === null;

const hasOwnerSignedOut = (): boolean => localStore.getItem(storageKeys.IS_SIGNED_OUT) !== null;

/** False once its user has signed out, or somebody else has taken the browser over, and this page hasn't heard of it. */
export const isStorageOwnedByPage = (): boolean =>
  ownerId === undefined ||
  (!hasOwnerSignedOut() && [null, String(ownerId)].includes(localStore.getItem(storageKeys.PAGE_OWNER)));

/** Whoever receives a user's record asks here before showing it. Never resolves on somebody else's page. */
export async function claimPage(userId: number, session: string | null): Promise<void> {
  if (ownerId !== undefined && userId !== ownerId) return reloadPage();
  // Whoever is in has no sign-up under way: the next visitor would find it.
  sessionStore.removeItem(storageKeys.SIGN_UP);
  const isFirst = ownerId === undefined;
  ownerId = userId;
  ownerSession = session;
  // An answer may come when its user has signed out since.
  if (!hasSessionEnded()) localStore.removeItem(storageKeys.IS_SIGNED_OUT);
  if (isFirst) await takeOverStorage(String(userId));
}

let check: Promise<void> | undefined;

/** Lets a request go out once it is sure that it goes out in the owner's name. */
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
    await claimPage((await askWhoIsThere()).id, session);
  } catch (failure) {
    if (!isSignedOutError(failure)) throw failure;
    // The request will be told the same.
    ownerSession = session;
  }
}

/**
 * Nothing is seen of this page while the new one is on its way. The storage is left to that one: this one may still write
 * into it on its way out.
 */
export async function reloadPage(): Promise<never> {
  document.documentElement.hidden = true;
  // Other windows hear of a sign-out at once, and this one of them.
  if (runningCleanUp) await runningCleanUp;
  window.location.reload();
  return new Promise(() => {});
}

async function takeOverStorage(userId: string): Promise<void> {
  const earlierId = localStore.getItem(storageKeys.PAGE_OWNER);
  // Each tab has a session storage of its own, which may still be another's when the rest has changed hands.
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

export const clearPersonalSessionStorage = (): void => removeEntries(sessionStore, PERSONAL_KEY_PREFIXES);

/** What stands in this window is that of a user who isn't there. */
export const isBrowserTabOfSignedOutUser = (): boolean =>
  currentSession() === null && sessionStore.getItem(storageKeys.PAGE_OWNER) !== null;

/** From now on it is nobody's: whoever signs in next finds what is written here until then. */
export function releaseBrowserTab(): void {
  if (!isBrowserTabOfSignedOutUser()) return;
  clearPersonalSessionStorage();
  sessionStore.removeItem(storageKeys.PAGE_OWNER);
}

/** For the beginning of each page: only the window itself can forget what it alone knows. */
export function releaseBrowserTabAfterSignOut(): void {
  if (hasOwnerSignedOut()) releaseBrowserTab();
}

const signOutCleanUps: (() => Promise<unknown>)[] = [];

/** For those who keep what is partly unsent. */
export const onSignOut = (forgetUnsent: () => Promise<unknown>): unknown => signOutCleanUps.push(forgetUnsent);

/** A browser's database may not answer. */
const MAX_CLEAN_UP_MS = 2000;

let runningCleanUp: Promise<unknown> | undefined;

/** Its user has signed out, and leaves nothing unsent behind. From now on no window writes down what stands in it. */
export async function cleanUpAfterSignOut(): Promise<void> {
  localStore.setItem(storageKeys.IS_SIGNED_OUT, 'true');
  removeEntries(localStore, UNSENT_KEY_PREFIXES);
  const forgotten = Promise.allSettled(signOutCleanUps.map((forgetUnsent) => forgetUnsent()));
  runningCleanUp = Promise.race([forgotten, sleep(MAX_CLEAN_UP_MS)]);
  await runningCleanUp;
}

/** A code is paid for: it is put aside until its buyer comes back. */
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
