// What is attached to a message, as the browser keeps it beside the words.
import { translate } from '~/foundation/shell/language';
import { toasts } from '~/foundation/ui/toasts/toasts';
import {
  type AttachedPicture,
  type Attachments,
  hasAttachments,
  isElsewhere,
  pictureElsewhere,
  type UploadedDocument,
} from './attachments';
import { findPhotos, keepOnce, keepPhoto } from './keptPhotos';

export interface KeptAttachments {
  /** Photos of the user's own, by their names, and others by their addresses. */
  pictures: ({ photoId: string } | { url: string })[];
  /** Its text by its name: beside the words there is no room for a long one. Earlier versions kept it there. */
  document: (Omit<UploadedDocument, 'text'> & { textId: string }) | UploadedDocument | null;
}

const textIds = new WeakMap<UploadedDocument, string>();

function keepDocument(document: UploadedDocument): KeptAttachments['document'] {
  const { text, ...label } = document;
  const textId = textIds.get(document) ?? keepPhoto(new File([text], label.name)).id;
  textIds.set(document, textId);
  return { ...label, textId };
}

export function keepAttachments({ pictures, document }: Attachments): KeptAttachments | undefined {
  if (!hasAttachments({ pictures, document })) return undefined;
  const kept = pictures.map((picture) =>
    isElsewhere(picture) ? { url: picture.url } : { photoId: keepOnce(picture.file).id },
  );
  return { pictures: kept, document: document && keepDocument(document) };
}

async function findPicture(kept: KeptAttachments['pictures'][number]): Promise<AttachedPicture | undefined> {
  if ('url' in kept) return pictureElsewhere(kept.url);
  const [photo] = (await findPhotos([kept.photoId])) ?? [];
  return photo && { file: photo.file, url: URL.createObjectURL(photo.file) };
}

async function findDocument(kept: KeptAttachments['document']): Promise<UploadedDocument | null | undefined> {
  if (!kept || 'text' in kept) return kept;
  const { textId, ...label } = kept;
  const [found] = (await findPhotos([textId])) ?? [];
  const text = await found?.file.text().catch(() => undefined);
  if (text === undefined) return undefined;
  const document = { ...label, text };
  textIds.set(document, textId);
  return document;
}

/** Nothing when a file is gone, and the user is told: with what is left, a message would ask for something else. */
export async function findAttachments(kept: KeptAttachments): Promise<Attachments | undefined> {
  const pictures = (await Promise.all(kept.pictures.map(findPicture))).filter((picture) => picture !== undefined);
  const document = await findDocument(kept.document);
  if (pictures.length === kept.pictures.length && document !== undefined) return { pictures, document };
  toasts.errorToast(translate('common:error_upload_files'));
  return undefined;
}
