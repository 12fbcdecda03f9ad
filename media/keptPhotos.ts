// The user's own photos for requests that have come to nothing yet. A request's words outlive the page, and so do its
// photos: the browser keeps them under a name that the request's record holds.
import { randomUuid } from '~/foundation/format/randomUuid';

interface KnownPhoto {
  file: File;
  /** An address that the page itself can show. */
  address: string;
}

const known = new Map<string, KnownPhoto>();
const names = new WeakMap<File, string>();

function know(name: string, file: File): File {
  known.set(name, { file, address: URL.createObjectURL(file) });
  names.set(file, name);
  return file;
}

const PHOTOS = 'photos';

const resultOf = <Result>(request: IDBRequest<Result>) =>
  new Promise<Result>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

let opened: Promise<IDBDatabase> | undefined;

function open(): Promise<IDBDatabase> {
  const request = indexedDB.open(PHOTOS);
  request.onupgradeneeded = () => request.result.createObjectStore(PHOTOS);
  return resultOf(request);
}

/** Nothing where the browser keeps no files for us, or has no room: then the page alone knows them. */
async function ask<Result>(
  mode: IDBTransactionMode,
  question: (photos: IDBObjectStore) => IDBRequest<Result>,
): Promise<Result | undefined> {
  try {
    opened ??= open();
    return await resultOf(question((await opened).transaction(PHOTOS, mode).objectStore(PHOTOS)));
  } catch {
    return undefined;
  }
}

/** Returns the photo's name, the same one each time. */
export function keepPhoto(file: File): string {
  const present = names.get(file);
  if (present) return present;
  const name = randomUuid();
  know(name, file);
  void ask('readwrite', (photos) => photos.put(file, name));
  return name;
}

async function findPhoto(name: string): Promise<File | undefined> {
  const present = known.get(name)?.file;
  if (present) return present;
  const file = await ask<File | undefined>('readonly', (photos) => photos.get(name));
  return known.get(name)?.file ?? (file && know(name, file));
}

/** Once the photo has been kept or found on this page. */
export const addressOfPhoto = (name: string): string | undefined => known.get(name)?.address;

/** Of several, each is there or none: a request that has lost a photo is another one. */
export async function findPhotos(names: readonly string[]): Promise<File[] | undefined> {
  const files = (await Promise.all(names.map(findPhoto))).filter((file) => file !== undefined);
  return files.length === names.length ? files : undefined;
}

/** Forgets all but those that a request still names. Its record is there before its photo, so it is read after them. */
export async function forgetPhotos(namesInUse: () => readonly string[]): Promise<void> {
  const kept = (await ask('readonly', (photos) => photos.getAllKeys())) ?? [];
  const inUse = new Set([...known.keys(), ...namesInUse()]);
  for (const name of kept.map(String)) if (!inUse.has(name)) void ask('readwrite', (photos) => photos.delete(name));
}
