// Stores photos in the browser, so that they survive a reload. They belong to drafts, to unanswered questions, and to
// unfinished orders of pictures and films. Other modules refer to a photo by its id. If the browser refuses to store
// photos, they are lost when the page reloads. The text of an attached document is stored in the same way, as a file.
import { randomUuid } from '~/foundation/format/randomUuid';
import { localStore } from '~/foundation/native/storage';
import { createPictureUrl } from '~/foundation/ui/pictures/safePicture';

/**
 * A picture from the user's device or from a server. The text of an attached document is also stored as a `Photo`,
 * whose `file` is then a text file.
 */
export interface Photo {
  /** A new id for each attached photo. The id of a picture on a server is its address. */
  id: string;
  name: string;
  /** A `blob:` address that is valid only until the page reloads, or the address of a picture on a server. */
  url: string;
  /** Missing for a picture on a server, because the service loads that itself. */
  file?: File;
}

/** Returns whether the picture is on a server, and not a file from the user's device. */
export const isRemotePhoto = ({ file }: Photo): boolean => file === undefined;

export const photoIdsOf = (photos: readonly Photo[]): string[] => photos.map(({ id }) => id);

/** Returns the files of the photos from the user's device. Pictures on a server have no file. */
export const photoFilesOf = (photos: readonly Photo[]): File[] => photos.flatMap(({ file }) => file ?? []);

/** The name of the IndexedDB database, and of its only object store. */
const PHOTOS = 'photos';

const resultOf = <Answer>(request: IDBRequest<Answer>) =>
  new Promise<Answer>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

async function openDatabase(): Promise<IDBDatabase> {
  const opening = indexedDB.open(PHOTOS, 1);
  opening.onupgradeneeded = () => opening.result.createObjectStore(PHOTOS);
  return resultOf(opening);
}

let database: Promise<IDBDatabase> | undefined;

/**
 * Resolves with undefined if the browser refuses to store or read anything. After a first failure, opens the database
 * again and retries, because Safari closes the connection while the page is in the background.
 */
async function runInStore<Answer>(
  use: (store: IDBObjectStore) => IDBRequest<Answer>,
  isRetry = false,
): Promise<Answer | undefined> {
  database ??= openDatabase();
  const opened = database;
  try {
    return await resultOf(use((await opened).transaction(PHOTOS, 'readwrite').objectStore(PHOTOS)));
  } catch {
    // Another call may have opened the database again already.
    if (database === opened) database = undefined;
    return isRetry ? undefined : runInStore(use, true);
  }
}

/** The photos that this page has stored or loaded. */
const knownPhotos = new Map<string, Photo>();

function registerPhoto(id: string, file: File): Photo {
  const photo = { id, name: file.name, file, url: createPictureUrl(file) };
  knownPhotos.set(id, photo);
  return photo;
}

/**
 * The form in which the browser stores a file. In private windows, Safari can't store a `File`, but it can store bytes.
 * Don't rename the fields, because users' browsers still hold files that were stored earlier.
 */
type KeptFile = File | { name: string; type: string; lastModified: number; bytes: ArrayBuffer };

const reviveFile = (kept: KeptFile): File => (kept instanceof File ? kept : new File([kept.bytes], kept.name, kept));

async function store(id: string, file: File): Promise<void> {
  if (await runInStore((photos) => photos.put(file, id))) return;
  const { name, type, lastModified } = file;
  try {
    const bytes = await file.arrayBuffer();
    await runInStore((photos) => photos.put({ name, type, lastModified, bytes }, id));
  } catch {
    // The browser can't read the file, so nothing is stored. Sending the file fails too, and then the user gets an
    // error message.
  }
}

/**
 * Stores the files of a question in the browser again, from the copies in this page's memory. Called when the user
 * repeats or edits the question, because the stored files may have been deleted after the question was sent.
 */
export function storeFilesAgain(ids: readonly string[]): void {
  for (const { id, file } of ids.flatMap((id) => knownPhotos.get(id) ?? [])) if (file) void store(id, file);
}

/** Returns the photo with this address: one that this page has stored or loaded, or else a picture on a server. */
export const photoAt = (address: string): Photo =>
  [...knownPhotos.values()].find(({ url }) => url === address) ?? { id: address, name: 'cloud-image', url: address };

const isAddress = (id: string) => /[/:]/.test(id);

async function findPhoto(id: string): Promise<Photo | undefined> {
  if (isAddress(id)) return photoAt(id);
  const kept = knownPhotos.has(id) ? undefined : await runInStore<KeptFile | undefined>((photos) => photos.get(id));
  return knownPhotos.get(id) ?? (kept && registerPhoto(id, reviveFile(kept)));
}

/**
 * Removes a photo from this page's memory, and makes its `blob:` address invalid. Must be called only when nothing uses
 * the photo any more, because the browser may have no other copy.
 */
export function releasePhoto(id: string): void {
  URL.revokeObjectURL(addressOfPhoto(id) ?? '');
  knownPhotos.delete(id);
}

/** Stores a file in the browser, and gives it an id. */
export function keepFile(file: File): Photo {
  const photo = registerPhoto(randomUuid(), file);
  void store(photo.id, file);
  return photo;
}

/**
 * Returns the photos with these ids, or undefined if one is missing, because a request with only some of its photos
 * would ask for something else.
 */
export async function findPhotos(ids: readonly string[]): Promise<Photo[] | undefined> {
  const photos = (await Promise.all(ids.map(findPhoto))).filter((photo) => photo !== undefined);
  return photos.length === ids.length ? photos : undefined;
}

/** Loads all photos whose ids occur anywhere in a stored value, so that `addressOfPhoto` finds them. */
export async function preloadPhotosOf(kept: unknown): Promise<void> {
  const names = JSON.stringify(kept).match(/[\da-f]+(-[\da-f]+){4}/g) ?? [];
  await Promise.all(names.map(findPhoto));
}

/** Returns the address of a picture on a server, or of a photo that this page has stored or loaded. */
export const addressOfPhoto = (id: string): string | undefined => (isAddress(id) ? id : knownPhotos.get(id)?.url);

/**
 * Deletes stored files that are no longer needed. A file stays while any entry in local storage contains its id. Such an
 * entry is always written before its file, so that no other browser tab deletes a new file. Files that this page has
 * stored or loaded also stay, unless `dropped` contains their ids.
 */
export async function deleteUnusedFiles(dropped: unknown = []): Promise<void> {
  const isShown = (id: string) => knownPhotos.has(id) && !JSON.stringify(dropped).includes(id);
  const ids = ((await runInStore((photos) => photos.getAllKeys())) ?? []).map(String);
  if (ids.length === 0) return;
  const entries = localStore.keys().map(localStore.getItem).join();
  const unused = ids.filter((id) => !isShown(id) && !entries.includes(id));
  await Promise.all(unused.map((id) => runInStore((photos) => photos.delete(id))));
}

/**
 * Deletes the stored files at a sign-out. Only those stay whose ids are still in local storage, for example the photos of
 * an order in progress.
 */
export const deleteAllUnusedFiles = (): Promise<void> => deleteUnusedFiles([...knownPhotos.keys()]);
