// The pictures and the document that go with the next message. They belong to the same key as its text: a chat's, or
// that of the tab in which pictures or films are made.
import type { ClipboardEvent } from 'react';
import { create } from 'zustand';
import { type ParsedDocument, parseFile, recognizeImage } from '~/foundation/api/fileApi';
import { fetchFile } from '~/foundation/http/fetchFile';
import { currentLanguage, translate } from '~/foundation/shell/language';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { fillComposer } from '~/messages/composer/composerDraft';
import type { ChatMessage } from '~/messages/types';
import {
  type AttachmentKind,
  type AttachmentStep,
  type FileLabel,
  labelFile,
  planAttachments,
  planDrop,
} from './attachmentRules';

export interface AttachedPicture {
  file: File;
  /** An address that the page itself can show. */
  url: string;
}

/** A document that the service has read. */
export interface UploadedDocument extends FileLabel {
  fileId: string;
  text: string;
}

export interface Attachments {
  pictures: AttachedPicture[];
  document: UploadedDocument | null;
}

export const NO_ATTACHMENTS: Attachments = { pictures: [], document: null };

interface AttachmentState extends Attachments {
  /** The document that the service is reading. */
  uploading: FileLabel | null;
}

const NOTHING: AttachmentState = { ...NO_ATTACHMENTS, uploading: null };

export const attachmentStore = create<Record<string, AttachmentState>>(() => ({}));

export const readAttachments = (key: string): AttachmentState => attachmentStore.getState()[key] ?? NOTHING;

export const useAttachments = (key: string): AttachmentState => attachmentStore((state) => state[key] ?? NOTHING);

const change = (key: string, changes: Partial<AttachmentState>): void =>
  attachmentStore.setState({ [key]: { ...readAttachments(key), ...changes } });

export const hasAttachments = ({ pictures, document }: Attachments): boolean =>
  pictures.length > 0 || document !== null;

/** For the message that is being sent: hands out what is attached, and nothing is attached any more. */
export function takeAttachments(key: string): Attachments {
  const { pictures, document } = readAttachments(key);
  change(key, NO_ATTACHMENTS);
  return { pictures, document };
}

/** Attaches again what a refused message took with it, unless the user has attached something else meanwhile. */
export function returnAttachments(key: string, attachments: Attachments): void {
  const present = readAttachments(key);
  if (!hasAttachments(present) && !present.uploading) change(key, attachments);
}

/** For a message that was not sent: its words go above what has been typed since. */
export function returnToComposer(key: string, { text, attachments }: { text: string; attachments: Attachments }): void {
  fillComposer(text, key);
  returnAttachments(key, attachments);
}

/** Leaves in the composer what is none of these. */
export function detach(key: string, { pictures, document }: Attachments): void {
  const present = readAttachments(key);
  const others = present.pictures.filter((picture) => !pictures.includes(picture));
  if (others.length < present.pictures.length) change(key, { pictures: others });
  if (document && present.document === document) change(key, { document: null });
}

const isSameFile = (one: File, other: File) =>
  one.name === other.name && one.size === other.size && one.lastModified === other.lastModified;

function attachPicture(key: string, file: File): void {
  const { pictures } = readAttachments(key);
  if (pictures.some((picture) => isSameFile(picture.file, file))) return;
  change(key, { pictures: [...pictures, { file, url: URL.createObjectURL(file) }] });
}

/** Only its address is known, and the service fetches it. */
export const pictureElsewhere = (url: string): AttachedPicture => ({
  file: new File([], 'cloud-image', { type: 'image/jpeg' }),
  url,
});

export const attachPictureAt = (key: string, url: string): void =>
  change(key, { pictures: [pictureElsewhere(url), ...readAttachments(key).pictures] });

export const isElsewhere = ({ url }: Pick<AttachedPicture, 'url'>) => !url.startsWith('blob:');

/** What went with a question, for asking it in other words. */
export const picturesOf = ({ images = [] }: ChatMessage): Promise<AttachedPicture[]> =>
  Promise.all(
    images.map(async (url) =>
      isElsewhere({ url }) ? pictureElsewhere(url) : { url, file: await fetchFile(url, 'photo') },
    ),
  );

/** Resolves with what came of it: the user may have removed the document before the service had read it. */
export async function attachDocument(
  key: string,
  fileName: string,
  read: () => Promise<ParsedDocument>,
): Promise<'attached' | 'refused' | 'removed'> {
  const uploading = labelFile(fileName);
  const isAwaited = () => readAttachments(key).uploading === uploading;
  change(key, { uploading });
  try {
    const { text, fileId } = await read();
    if (!isAwaited()) return 'removed';
    change(key, { document: { ...uploading, text, fileId }, uploading: null });
    return 'attached';
  } catch (failure) {
    if (!isAwaited()) return 'removed';
    change(key, { uploading: null });
    toastFailure(failure);
    return 'refused';
  }
}

const uploadDocument = (key: string, file: File) =>
  attachDocument(key, file.name, () => parseFile({ file, lang: currentLanguage() }));

async function carryOut(key: string, steps: AttachmentStep[]): Promise<void> {
  for (const step of steps) {
    if (step.do === 'refuse') toasts.errorToast(translate(step.reason, { count: step.count ?? 0 }));
    else if (step.do === 'attach') attachPicture(key, step.picture);
    else if ((await uploadDocument(key, step.document)) !== 'refused') return;
  }
}

function countAttached(key: string) {
  const { pictures, document, uploading } = readAttachments(key);
  return { pictureCount: pictures.length, hasDocument: Boolean(document ?? uploading) };
}

export const attachFiles = (key: string, files: Iterable<File>, kind: AttachmentKind = 'chat'): Promise<void> =>
  carryOut(key, planAttachments([...files], countAttached(key), kind));

export const dropFiles = (key: string, files: Iterable<File>, kind: AttachmentKind = 'chat'): Promise<void> =>
  carryOut(key, planDrop([...files], countAttached(key), kind));

/** Text comes with a picture of itself from some programs: then the text is meant. */
export function pastePicture(key: string, event: ClipboardEvent, kind: AttachmentKind = 'chat'): void {
  const { items, types } = event.clipboardData;
  const picture = [...items].find(({ type }) => type.startsWith('image/'))?.getAsFile();
  if (!picture || types.includes('text/plain')) return;
  event.preventDefault();
  attachFiles(key, [picture], kind);
}

export function removePicture(key: string, url: string): void {
  URL.revokeObjectURL(url);
  change(key, { pictures: readAttachments(key).pictures.filter((picture) => picture.url !== url) });
}

/** A document that is still being read is given up too. */
export const removeDocument = (key: string): void => change(key, { document: null, uploading: null });

/** What the service sees in the pictures, or its answer to the question about them. */
export async function describePictures(chatId: number, pictures: AttachedPicture[], question: string): Promise<string> {
  const files = pictures.filter((picture) => !isElsewhere(picture)).map(({ file }) => file);
  const imageUrls = pictures.filter(isElsewhere).map(({ url }) => url);
  const request = {
    mode: 'no_text',
    chatContextId: chatId,
    lang: currentLanguage(),
    files,
    imageUrls,
    caption: question,
  } as const;
  return (await recognizeImage(request)).text ?? '';
}
