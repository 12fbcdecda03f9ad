// The photos of the next request and of those under way. The browser keeps them, so that words outlive the page together
// with what they are about. Where it keeps nothing, photos live as long as the page.
import { randomUuid } from '~/foundation/format/randomUuid';

export interface AttachedPhoto {
  id: string;
  file: File;
  /** An address that this page can show. */
  url: string;
}

const STORE = 'photos';
const shown = new Map<string, AttachedPhoto>();

const answerOf = <Answer>(request: IDBRequest<Answer>) =>
  new Promise<Answer>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

let database: Promise<IDBDatabase> | undefined;

function openDatabase(): Promise<IDBDatabase> {
  const opening = indexedDB.open('studio', 1);
  opening.onupgradeneeded = () => opening.result.createObjectStore(STORE);
  return answerOf(opening);
}

/** Nothing where the browser refuses. */
async function inStore<Answer>(use: (store: IDBObjectStore) => IDBRequest<Answer>): Promise<Answer | undefined> {
  try {
    database ??= openDatabase();
    return await answerOf(use((await database).transaction(STORE, 'readwrite').objectStore(STORE)));
  } catch {
    return undefined;
  }
}

function show(id: string, file: File): AttachedPhoto {
  const photo = { id, file, url: URL.createObjectURL(file) };
  shown.set(id, photo);
  return photo;
}

export const storePhoto = ({ id, file }: AttachedPhoto): void => void inStore((store) => store.put(file, id));

export function keepPhoto(file: File): AttachedPhoto {
  const photo = show(randomUuid(), file);
  storePhoto(photo);
  return photo;
}

async function findPhoto(id: string): Promise<AttachedPhoto | undefined> {
  const file = shown.has(id) ? undefined : await inStore<File | undefined>((store) => store.get(id));
  return shown.get(id) ?? (file && show(id, file));
}

/** All or nothing: with one photo missing, a request would ask for something else. */
export async function findPhotos(ids: readonly string[]): Promise<AttachedPhoto[] | undefined> {
  const photos = (await Promise.all(ids.map(findPhoto))).filter((photo) => photo !== undefined);
  return photos.length === ids.length ? photos : undefined;
}

export function forgetPhotos(ids: readonly string[]): void {
  for (const id of ids) {
    URL.revokeObjectURL(shown.get(id)?.url ?? '');
    shown.delete(id);
    void inStore((store) => store.delete(id));
  }
}

/** What nothing refers to any more was left by a page that went too soon, or by another user. */
export async function forgetPhotosExcept(used: ReadonlySet<string>): Promise<void> {
  const ids = (await inStore((store) => store.getAllKeys())) ?? [];
  forgetPhotos(ids.map(String).filter((id) => !used.has(id) && !shown.has(id)));
}
