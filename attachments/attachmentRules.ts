// Decides which of the chosen files are attached, and what the user is told about the others. A message can have
// pictures or one document, never both.

import { DOCUMENT_FILE_EXTENSIONS, IMAGE_FILE_EXTENSIONS } from '~/foundation/api/fileExtensions';
import { MAX_IMAGES_PER_EDIT } from '~/foundation/config/appConstants';
import type { TextKey } from '~/foundation/format/translate';

/** A file of this size or larger can't be attached. */
export const MAX_FILE_BYTES = 20 * 1024 * 1024;

/** What the files are for: a chat message, a new picture or a film. For the last two, only pictures can be attached. */
export type AttachmentKind = 'chat' | 'image' | 'video';

interface Rules {
  maxPictures: number;
  takesDocuments?: boolean;
  /** Also accepts a picture with an unknown file extension, if its MIME type shows that it is a picture. */
  takesAnyPicture?: boolean;
  /** If there are too many files, the first ones are attached and the user isn't told. */
  isCutSilently?: boolean;
  /** If there are too many files, none is attached, because the user might not notice which ones are missing. */
  isAllOrNothing?: boolean;
}

const RULES: Record<AttachmentKind, Rules> = {
  chat: { maxPictures: 10, takesDocuments: true, isCutSilently: true },
  image: { maxPictures: MAX_IMAGES_PER_EDIT, takesAnyPicture: true, isAllOrNothing: true },
  video: { maxPictures: 1 },
};

interface Attached {
  pictureCount: number;
  hasDocument: boolean;
}

/** One step in handling the chosen files: shows an error message, attaches a picture or uploads a document. */
export type AttachmentStep =
  | { do: 'refuse'; reason: TextKey; count?: number }
  | { do: 'attach'; picture: File }
  /** After a successful upload, the remaining steps are skipped, because a message can have only one document. */
  | { do: 'upload'; document: File };

const refuse = (reason: TextKey, count?: number): AttachmentStep => ({ do: 'refuse', reason, count });

/**
 * Returns the error message for too many pictures. The usual message names the limit in the plural, so a limit of one
 * picture needs another message.
 */
const refuseTooMany = (limit: number) =>
  limit === 1 ? refuse('image:exactly_one_image_for_animation') : refuse('chat:too_many_files', limit);

type FileKind = 'picture' | 'document' | undefined;

/** Judges by the extension of the file name whether a file is a picture or a document. */
export function kindOfFile(name: string): FileKind {
  const dot = name.lastIndexOf('.');
  const extension = dot < 0 ? '' : name.slice(dot).toLowerCase();
  if (IMAGE_FILE_EXTENSIONS.has(extension)) return 'picture';
  return DOCUMENT_FILE_EXTENSIONS.has(extension) ? 'document' : undefined;
}

const isPicture = ({ name, type }: File, { takesAnyPicture = false }: Rules): boolean =>
  kindOfFile(name) === 'picture' || (takesAnyPicture && type.startsWith('image/'));

/** Returns how many pictures can be attached at the same time. */
export const maxPicturesOf = (kind: AttachmentKind): number => RULES[kind].maxPictures;

/** Returns the steps that attach the chosen files, or tell the user why they can't be attached. */
export function planAttachments(files: File[], attached: Attached, kind: AttachmentKind = 'chat'): AttachmentStep[] {
  if (files.length === 0) return [];
  const kinds = files.map(({ name }) => kindOfFile(name));
  if (attached.hasDocument && kinds[0] === 'picture') return [refuse('common:cannot_upload_images_with_document')];
  if (attached.pictureCount > 0 && kinds.includes('document')) {
    return [refuse('common:cannot_upload_document_with_images')];
  }

  const { maxPictures: limit, isCutSilently, isAllOrNothing } = RULES[kind];
  const taken = files.slice(0, Math.max(0, limit - attached.pictureCount));
  if (taken.length === 0 || (isAllOrNothing && taken.length < files.length)) return [refuseTooMany(limit)];

  const steps: AttachmentStep[] = [];
  if (RULES[kind].takesDocuments && kinds.filter((each) => each === 'document').length > 1) {
    steps.push(refuse('common:can_upload_only_one_document'));
  }
  if (kinds.includes('picture') && kinds.includes('document')) {
    steps.push(refuse('common:cannot_upload_images_with_document'));
  }
  if (taken.length < files.length && !isCutSilently) steps.push(refuseTooMany(limit));
  return [...steps, ...planEach(taken, attached, RULES[kind])];
}

function planEach(files: File[], attached: Attached, rules: Rules): AttachmentStep[] {
  let hasPicture = false;
  return files.flatMap((file): AttachmentStep[] => {
    if (file.size >= MAX_FILE_BYTES) return [refuse('common:file_size_exceeded')];
    if (isPicture(file, rules)) {
      if (attached.hasDocument) return [];
      hasPicture = true;
      return [{ do: 'attach', picture: file }];
    }
    if (!kindOfFile(file.name)) return [refuse('chat:invalid_extension')];
    if (hasPicture) return [];
    if (!rules.takesDocuments) return [refuse('chat:invalid_extension')];
    return [{ do: 'upload', document: file }];
  });
}

/**
 * Plans the steps for dropped files. If the first file is a document, only this document is attached, and only to a
 * chat message that has no files yet.
 */
export function planDroppedFiles(files: File[], attached: Attached, kind: AttachmentKind = 'chat'): AttachmentStep[] {
  const [first] = files;
  if (!first || kindOfFile(first.name) !== 'document') return planAttachments(files, attached, kind);
  if (attached.pictureCount > 0) return [refuse('common:cannot_upload_document_with_images')];
  if (attached.hasDocument) return [refuse('common:delete_uploaded_file_to_upload_new')];
  if (files.length === 1) return planAttachments(files, attached, kind);
  return [refuse('common:can_upload_only_one_document'), ...planAttachments([first], attached, kind)];
}

/**
 * The name and the format of a document. Stored in the browser with the draft, as a part of `UploadedDocument`, so the
 * fields must keep their names.
 */
export interface FileLabel {
  name: string;
  /** In capital letters, or null if the file name has no extension. */
  format: string | null;
}

/** Splits a file name into the name and the format that the user sees. */
export function toFileLabel(fileName: string): FileLabel {
  const dot = fileName.lastIndexOf('.');
  if (dot < 0) return { name: fileName, format: null };
  return { name: fileName.slice(0, dot), format: fileName.slice(dot + 1).toUpperCase() };
}
