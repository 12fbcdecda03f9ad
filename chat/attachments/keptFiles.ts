// The photos of requests that are being written or are under way. Whoever hands a request over names them by their ids. The
// browser keeps them, so that words outlive the page together with what they are about. Where it keeps nothing, photos
// live as long as the page. The text of a document is kept in the same way, as a file.
import { randomUuid } from '~/foundation/format/randomUuid';
import { localStore } from '~/foundation/native/storage';
import { addressOfFile, toMerePicture } from '~/foundation/ui/pictures/merePicture';

export interface Photo {
  /** Given when the photo is attached. A picture that lies elsewhere goes by its address. */
  id: string;
  name: string;
  /** An address that this page can show. */
  url: string;
  /** Nothing for a picture that lies elsewhere: the service fetches it. */
  file?: File;
}

export const isElsewhere = ({ file }: Photo): boolean => file === undefined;

export const idsOf = (photos: readonly Photo[]): string[] => photos.map(({ id }) => id);

export const filesOf = (photos: readonly Photo[]): File[] => photos.flatMap(({ file }) => file ?? []);

const STORE = 'photos';

/** Earlier versions kept those of films and of the studio apart. */
const DATABASES = ['photos', 'films', 'studio'] as const;

const answerOf = <Answer>(request: IDBRequest<Answer>) =>
  new Promise<Answer>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

function openDatabase(name: string): Promise<IDBDatabase> {
  const opening = indexedDB.open(name, 1);
  opening.onupgradeneeded = () => opening.result.createObjectStore(STORE);
  return answerOf(opening);
}

const databases = new Map<string, Promise<IDBDatabase>>();

/** Nothing where the browser refuses. */
async function inStore<Answer>(
  use: (store: IDBObjectStore) => IDBRequest<Answer>,
  name: string = DATABASES[0],
): Promise<Answer | undefined> {
  try {
    const database = databases.get(name) ?? openDatabase(name);
    databases.set(name, database);
    return await answerOf(use((await database).transaction(STORE, 'readwrite').objectStore(STORE)));
  } catch {
    return undefined;
  }
}

/** Those that this page has kept or found. */
const shown = new Map<string, Photo>();

function show(id: string, file: File): Photo {
  const photo = { id, name: file.name, file, url: addressOfFile(file) };
  shown.set(id, photo);
  return photo;
}

/** Private windows of Safari keep no files, but bytes. */
type KeptFile = File | { name: string; type: string; lastModified: number; bytes: ArrayBuffer };

const reviveFile = (kept: KeptFile): File => (kept instanceof File ? kept : new File([kept.bytes], kept.name, kept));

async function store(id: string, file: File): Promise<void> {
  if (await inStore((photos) => photos.put(file, id))) return;
  const { name, type, lastModified } = file;
  try {
    const bytes = await file.arrayBuffer();
    await inStore((photos) => photos.put({ name, type, lastModified, bytes }, id));
  } catch {
    // What can't be read can't be sent either, and there the user is told.
  }
}

/** For a request that is made once more: when it was done, its photos may have been tidied away. */
export function keepAgain(ids: readonly string[]): void {
  for (const { id, file } of ids.flatMap((id) => shown.get(id) ?? [])) if (file) void store(id, file);
}

/** What this page shows at an address: a photo of its own, or a picture that lies elsewhere. */
export const photoAt = (address: string): Photo =>
  [...shown.values()].find(({ url }) => url === address) ?? { id: address, name: 'cloud-image', url: address };

const isAddress = (id: string) => /[/:]/.test(id);

async function findPhoto(id: string): Promise<Photo | undefined> {
  if (isAddress(id)) return photoAt(id);
  for (const name of shown.has(id) ? [] : DATABASES) {
    const kept = await inStore<KeptFile | undefined>((photos) => photos.get(id), name);
    if (!kept) continue;
    const file = reviveFile(kept);
    // An earlier version kept drawings as they were.
    const picture = await toMerePicture(file).catch(() => file);
    return shown.get(id) ?? show(id, picture);
  }
  return shown.get(id);
}

export function keepFile(file: File): Photo {
  const photo = show(randomUuid(), file);
  void store(photo.id, file);
  return photo;
}

/** All or nothing: with one photo missing, a request would ask for something else. */
export async function findPhotos(ids: readonly string[]): Promise<Photo[] | undefined> {
  const photos = (await Promise.all(ids.map(findPhoto))).filter((photo) => photo !== undefined);
  return photos.length === ids.length ? photos : undefined;
}

/** Fetches all photos that something kept names. From then on they are found without a pause. */
export async function fetchPhotosOf(kept: unknown): Promise<void> {
  const names = JSON.stringify(kept).match(/[\da-f]+(-[\da-f]+){4}/g) ?? [];
  await Promise.all(names.map(findPhoto));
}

/** Of a photo that this page has kept or found. */
export const addressOfPhoto = (id: string): string | undefined => (isAddress(id) ? id : shown.get(id)?.url);

/**
 * A photo stays for as long as anything that the browser keeps names it, in whichever window. What names it is written
 * down before the photo itself. Those that this page has shown stay, too, unless `dropped` names them.
 */
export async function tidyPhotos(dropped: unknown = []): Promise<void> {
  const isShown = (id: string) => shown.has(id) && !JSON.stringify(dropped).includes(id);
  for (const name of DATABASES) {
    const ids = ((await inStore((store) => store.getAllKeys(), name)) ?? []).map(String);
    if (ids.length === 0) continue;
    const entries = localStore.keys().map(localStore.getItem).join();
    for (const id of ids) if (!isShown(id) && !entries.includes(id)) void inStore((store) => store.delete(id), name);
  }
}
