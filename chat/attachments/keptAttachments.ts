// What is attached to a message, as the browser keeps it beside the words.
import { type AttachedPicture, type Attachments, hasAttachments, isElsewhere, pictureElsewhere } from './attachments';
import { findPhotos, keepOnce } from './keptPhotos';

export interface KeptAttachments extends Pick<Attachments, 'document'> {
  /** Photos of the user's own, by their names, and others by their addresses. */
  pictures: ({ photoId: string } | { url: string })[];
}

export function keepAttachments({ pictures, document }: Attachments): KeptAttachments | undefined {
  if (!hasAttachments({ pictures, document })) return undefined;
  const kept = pictures.map((picture) =>
    isElsewhere(picture) ? { url: picture.url } : { photoId: keepOnce(picture.file).id },
  );
  return { pictures: kept, document };
}

async function findPicture(kept: KeptAttachments['pictures'][number]): Promise<AttachedPicture | undefined> {
  if ('url' in kept) return pictureElsewhere(kept.url);
  const [photo] = (await findPhotos([kept.photoId])) ?? [];
  return photo && { file: photo.file, url: URL.createObjectURL(photo.file) };
}

/** Nothing when a photo is gone: with what is left, a message would ask for something else. */
export async function findAttachments({ pictures, document }: KeptAttachments): Promise<Attachments | undefined> {
  const found = (await Promise.all(pictures.map(findPicture))).filter((picture) => picture !== undefined);
  return found.length === pictures.length ? { pictures: found, document } : undefined;
}
