// The photos of requests that are being written or are under way. The browser keeps them, so that words outlive the page
// together with what they are about. Where it keeps nothing, photos live as long as the page. The text of a document
// is kept in the same way, as a file.
import { randomUuid } from '~/foundation/format/randomUuid';
import { localStore } from '~/foundation/native/storage';

export interface KeptPhoto {
  id: string;
  file: File;
  /** An address that this page can show. */
  url: string;
}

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
const shown = new Map<string, KeptPhoto>();

function show(id: string, file: File): KeptPhoto {
  const photo = { id, file, url: URL.createObjectURL(file) };
  shown.set(id, photo);
  return photo;
}

async function findPhoto(id: string): Promise<KeptPhoto | undefined> {
  for (const name of shown.has(id) ? [] : DATABASES) {
    const file = await inStore<File | undefined>((store) => store.get(id), name);
    if (file) return shown.get(id) ?? show(id, file);
  }
  return shown.get(id);
}

export function keepPhoto(file: File): KeptPhoto {
  const photo = show(randomUuid(), file);
  void inStore((store) => store.put(file, photo.id));
  return photo;
}

/** The same file is kept once. */
export const keepOnce = (file: File): KeptPhoto =>
  [...shown.values()].find((photo) => photo.file === file) ?? keepPhoto(file);

/** All or nothing: with one photo missing, a request would ask for something else. */
export async function findPhotos(ids: readonly string[]): Promise<KeptPhoto[] | undefined> {
  const photos = (await Promise.all(ids.map(findPhoto))).filter((photo) => photo !== undefined);
  return photos.length === ids.length ? photos : undefined;
}

/** Fetches all photos that something kept names. From then on they are found without a pause. */
export async function fetchPhotosOf(kept: unknown): Promise<void> {
  const names = JSON.stringify(kept).match(/[\da-f]+(-[\da-f]+){4}/g) ?? [];
  await Promise.all(names.map(findPhoto));
}

/** Of a photo that this page has kept or found. */
export const addressOfPhoto = (id: string): string | undefined => shown.get(id)?.url;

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
