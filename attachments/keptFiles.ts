// The photos of requests that are being written or are under way. Whoever hands a request over names them by their ids. The
// browser keeps them, so that words outlive the page together with what they are about. Where it keeps nothing, photos
// live as long as the page. The text of a document is kept in the same way, as a file.
import { randomUuid } from '~/foundation/format/randomUuid';
import { localStore } from '~/foundation/native/storage';
import { createPictureUrl } from '~/foundation/ui/pictures/safePicture';

export interface Photo {
  /** Given when the photo is attached. A picture that lies elsewhere goes by its address. */
  id: string;
  name: string;
  /** An address that this page can show. */
  url: string;
  /** Nothing for a picture that lies elsewhere: the service fetches it. */
  file?: File;
}

export const isRemotePhoto = ({ file }: Photo): boolean => file === undefined;

export const photoIdsOf = (photos: readonly Photo[]): string[] => photos.map(({ id }) => id);

export const photoFilesOf = (photos: readonly Photo[]): File[] => photos.flatMap(({ file }) => file ?? []);

/** The database's name, and that of its only store. */
const PHOTOS = 'photos';

const resultOf = <Answer>(request: IDBRequest<Answer>) =>
  new Promise<Answer>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

function openDatabase(): Promise<IDBDatabase> {
  const opening = indexedDB.open(PHOTOS, 1);
  opening.onupgradeneeded = () => opening.result.createObjectStore(PHOTOS);
  return resultOf(opening);
}

let database: Promise<IDBDatabase> | undefined;

/** Nothing where the browser refuses. */
async function runInStore<Answer>(use: (store: IDBObjectStore) => IDBRequest<Answer>): Promise<Answer | undefined> {
  try {
    database ??= openDatabase();
    return await resultOf(use((await database).transaction(PHOTOS, 'readwrite').objectStore(PHOTOS)));
  } catch {
    return undefined;
  }
}

/** Those that this page has kept or found. */
const knownPhotos = new Map<string, Photo>();

function registerPhoto(id: string, file: File): Photo {
  const photo = { id, name: file.name, file, url: createPictureUrl(file) };
  knownPhotos.set(id, photo);
  return photo;
}

/** Private windows of Safari keep no files, but bytes. */
type KeptFile = File | { name: string; type: string; lastModified: number; bytes: ArrayBuffer };

const reviveFile = (kept: KeptFile): File => (kept instanceof File ? kept : new File([kept.bytes], kept.name, kept));

async function store(id: string, file: File): Promise<void> {
  if (await runInStore((photos) => photos.put(file, id))) return;
  const { name, type, lastModified } = file;
  try {
    const bytes = await file.arrayBuffer();
    await runInStore((photos) => photos.put({ name, type, lastModified, bytes }, id));
  } catch {
    // What can't be read can't be sent either, and there the user is told.
  }
}

/** For a request that is made once more: when it was done, its photos may have been tidied away. */
export function storePhotosAgain(ids: readonly string[]): void {
  for (const { id, file } of ids.flatMap((id) => knownPhotos.get(id) ?? [])) if (file) void store(id, file);
}

/** What this page shows at an address: a photo of its own, or a picture that lies elsewhere. */
export const photoAt = (address: string): Photo =>
  [...knownPhotos.values()].find(({ url }) => url === address) ?? { id: address, name: 'cloud-image', url: address };

const isAddress = (id: string) => /[/:]/.test(id);

async function findPhoto(id: string): Promise<Photo | undefined> {
  if (isAddress(id)) return photoAt(id);
  const kept = knownPhotos.has(id) ? undefined : await runInStore<KeptFile | undefined>((photos) => photos.get(id));
  return knownPhotos.get(id) ?? (kept && registerPhoto(id, reviveFile(kept)));
}

export function keepFile(file: File): Photo {
  const photo = registerPhoto(randomUuid(), file);
  void store(photo.id, file);
  return photo;
}

/** All or nothing: with one photo missing, a request would ask for something else. */
export async function findPhotos(ids: readonly string[]): Promise<Photo[] | undefined> {
  const photos = (await Promise.all(ids.map(findPhoto))).filter((photo) => photo !== undefined);
  return photos.length === ids.length ? photos : undefined;
}

/** Fetches all photos that something kept names. From then on they are found without a pause. */
export async function preloadPhotosOf(kept: unknown): Promise<void> {
  const names = JSON.stringify(kept).match(/[\da-f]+(-[\da-f]+){4}/g) ?? [];
  await Promise.all(names.map(findPhoto));
}

/** Of a photo that this page has kept or found. */
export const addressOfPhoto = (id: string): string | undefined => (isAddress(id) ? id : knownPhotos.get(id)?.url);

/**
 * A photo stays for as long as anything that the browser keeps names it, in whichever window. What names it is written
 * down before the photo itself. Those that this page has shown stay, too, unless `dropped` names them.
 */
export async function deleteUnusedPhotos(dropped: unknown = []): Promise<void> {
  const isShown = (id: string) => knownPhotos.has(id) && !JSON.stringify(dropped).includes(id);
  const ids = ((await runInStore((photos) => photos.getAllKeys())) ?? []).map(String);
  if (ids.length === 0) return;
  const entries = localStore.keys().map(localStore.getItem).join();
  const unused = ids.filter((id) => !isShown(id) && !entries.includes(id));
  await Promise.all(unused.map((id) => runInStore((photos) => photos.delete(id))));
}

/** For the end of a session: what this page has shown goes, too. */
export const deleteAllUnusedPhotos = (): Promise<void> => deleteUnusedPhotos([...knownPhotos.keys()]);
