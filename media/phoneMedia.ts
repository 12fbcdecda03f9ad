// Downloads pictures and films to the phone: into an album for the user, or into the cache for sharing.
import { nativeBridge } from '~/foundation/native/nativeBridge';
import type { GalleryItem } from './types';

const ALBUM = 'Tavrin';

/** Downloads a file into the phone's cache, and returns the file's address there. */
export async function downloadToPhoneCache(address: string, { id, mediaType }: GalleryItem): Promise<string> {
  const { files } = nativeBridge();
  const name = `tavrin_${id}_${Date.now()}.${mediaType === 'video' ? 'mp4' : 'png'}`;
  await files.download('cache', name, address);
  return files.addressOf('cache', name);
}

async function findAlbum(): Promise<string | undefined> {
  const albums = await nativeBridge().photos.getAlbums();
  return albums.find(({ name }) => name === ALBUM)?.identifier;
}

/** Returns the id of our album on the phone, or undefined if it can't be found or created. */
async function findOrCreateAlbum(): Promise<string | undefined> {
  try {
    const known = await findAlbum();
    if (known) return known;
    await nativeBridge()
      .photos.createAlbum(ALBUM)
      .catch((failure) => console.warn('album creation check:', failure));
    return await findAlbum();
  } catch {
    return undefined;
  }
}

/** Saves a picture or film on the phone, in our own album if possible. */
export async function saveToAlbum(address: string, item: GalleryItem): Promise<void> {
  const path = await downloadToPhoneCache(address, item);
  const albumIdentifier = await findOrCreateAlbum();
  await nativeBridge().photos.save(item.mediaType === 'video' ? 'video' : 'photo', { path, albumIdentifier });
}
