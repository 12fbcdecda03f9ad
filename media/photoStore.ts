// The photos of requests that are being written or are under way. The browser keeps them, so that words outlive the page
// together with what they are about. Where it keeps nothing, photos live as long as the page.
import { randomUuid } from '~/foundation/format/randomUuid';

export interface KeptPhoto {
  id: string;
  file: File;
  /** An address that this page can show. */
  url: string;
}

const STORE = 'photos';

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

export function createPhotoStore(databaseName: string) {
  let database: Promise<IDBDatabase> | undefined;
  const shown = new Map<string, KeptPhoto>();

  /** Nothing where the browser refuses. */
  async function inStore<Answer>(use: (store: IDBObjectStore) => IDBRequest<Answer>): Promise<Answer | undefined> {
    try {
      database ??= openDatabase(databaseName);
      return await answerOf(use((await database).transaction(STORE, 'readwrite').objectStore(STORE)));
    } catch {
      return undefined;
    }
  }

  function show(id: string, file: File): KeptPhoto {
    const photo = { id, file, url: URL.createObjectURL(file) };
    shown.set(id, photo);
    return photo;
  }

  async function findPhoto(id: string): Promise<KeptPhoto | undefined> {
    const file = shown.has(id) ? undefined : await inStore<File | undefined>((store) => store.get(id));
    return shown.get(id) ?? (file && show(id, file));
  }

  const storePhoto = ({ id, file }: KeptPhoto): void => void inStore((store) => store.put(file, id));

  function keepPhoto(file: File): KeptPhoto {
    const photo = show(randomUuid(), file);
    storePhoto(photo);
    return photo;
  }

  return {
    storePhoto,
    keepPhoto,

    /** The same file is kept once. */
    keepOnce: (file: File): KeptPhoto => [...shown.values()].find((photo) => photo.file === file) ?? keepPhoto(file),

    /** All or nothing: with one photo missing, a request would ask for something else. */
    async findPhotos(ids: readonly string[]): Promise<KeptPhoto[] | undefined> {
      const photos = (await Promise.all(ids.map(findPhoto))).filter((photo) => photo !== undefined);
      return photos.length === ids.length ? photos : undefined;
    },

    /** Of a photo that this page has kept or found. */
    addressOf: (id: string): string | undefined => shown.get(id)?.url,

    forgetPhotos(ids: readonly string[]): void {
      for (const id of ids) {
        URL.revokeObjectURL(shown.get(id)?.url ?? '');
        shown.delete(id);
        void inStore((store) => store.delete(id));
      }
    },

    /** A request's record is there before its photos, so those that none names when it is asked are of no more use. */
    async forgetPhotosExcept(readUsed: () => readonly string[]): Promise<void> {
      const ids = (await inStore((store) => store.getAllKeys())) ?? [];
      const used = new Set([...shown.keys(), ...readUsed()]);
      for (const id of ids.map(String)) if (!used.has(id)) void inStore((store) => store.delete(id));
    },
  };
}
