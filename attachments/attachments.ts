// The photos and the document that go with the next message, picture or film. They belong to the same key as its text: a
// chat's, that of an edited message, or that of the tab in which pictures or films are made.
import type { ClipboardEvent } from 'react';
import { create } from 'zustand';
import { type ParsedDocument, parseFile, recognizeImage } from '~/foundation/api/fileApi';
import { sleep } from '~/foundation/format/sleep';
import type { SendOptions } from '~/foundation/http/httpClient';
import { toHttpError } from '~/foundation/http/httpError';
import { currentLanguage, translate } from '~/foundation/shell/language';
import { copyFilesToMemory } from '~/foundation/ui/chosenFiles';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { moveDraft, prependToDraft, readDraft } from '~/messages/composer/composerDraft';
import type { ChatMessage } from '~/messages/types';
import {
  type AttachmentKind,
  type AttachmentStep,
  type FileLabel,
  maxPicturesOf,
  planAttachments,
  planDroppedFiles,
  toFileLabel,
} from './attachmentRules';
import {
  deleteUnusedPhotos,
  isRemotePhoto,
  keepFile,
  type Photo,
  photoAt,
  photoFilesOf,
  photoIdsOf,
  storePhotosAgain,
} from './keptFiles';

/** A document that the service has read. */
export interface UploadedDocument extends FileLabel {
  fileId: string;
  text: string;
  /** Under which the browser keeps the text: beside the words there is no room for a long one. */
  textId: string;
}

export interface Attachments {
  pictures: readonly Photo[];
  document: UploadedDocument | null;
}

export const NO_ATTACHMENTS: Attachments = { pictures: [], document: null };

export interface AttachmentState extends Attachments {
  /** In their place stands a picture that is brought to life. They are back when that is sent or left. */
  aside: readonly Photo[];
  /** How many times files are being fetched. */
  loadingCount: number;
  /** The document that the service is reading. */
  uploading: FileLabel | null;
}

const EMPTY_ATTACHMENT_STATE: AttachmentState = { ...NO_ATTACHMENTS, aside: [], loadingCount: 0, uploading: null };

export const attachmentStore = create<Record<string, AttachmentState>>(() => ({}));

/** By the key that a composer had before: files may still be on their way there. */
const newKeyByOldKey = new Map<string, string>();
const presentKeyOf = (key: string): string => newKeyByOldKey.get(key) ?? key;

export const readAttachments = (key: string): AttachmentState =>
  attachmentStore.getState()[presentKeyOf(key)] ?? EMPTY_ATTACHMENT_STATE;

export const useAttachments = (key: string): AttachmentState =>
  attachmentStore((state) => state[key] ?? EMPTY_ATTACHMENT_STATE);

const updateAttachments = (key: string, changes: Partial<AttachmentState>): void =>
  attachmentStore.setState({ [presentKeyOf(key)]: { ...readAttachments(key), ...changes } });

/** For a composer that gets another key while it is open: its words go along. */
export function moveDraftWithAttachments(from: string, to: string): void {
  if (readDraft(from)) moveDraft(from, to);
  const { [from]: state, ...others } = attachmentStore.getState();
  if (!state || from === to) return;
  newKeyByOldKey.set(from, to);
  attachmentStore.setState({ ...others, [to]: state }, true);
}

/** A document that is being read, or files that are being fetched. */
export const isAttaching = ({ uploading, loadingCount }: AttachmentState): boolean =>
  uploading !== null || loadingCount > 0;

export const hasAttachments = ({ pictures, document }: Attachments): boolean =>
  pictures.length > 0 || document !== null;

/** For the message that is being sent: hands out what is attached, and nothing is but what was laid aside. */
export function takeAttachments(key: string): Attachments {
  const state = readAttachments(key);
  const { pictures, document, aside } = state;
  // Each change has all drafts written down.
  if (state !== EMPTY_ATTACHMENT_STATE) updateAttachments(key, { pictures: aside, aside: [], document: null });
  return { pictures, document };
}

/** Attaches again what a refused message took with it, unless the user has attached something else meanwhile. */
export function setAttachmentsIfNone(key: string, attachments: Partial<AttachmentState>): void {
  const present = readAttachments(key);
  if (!hasAttachments(present) && !present.uploading) updateAttachments(key, attachments);
}

/**
 * For a message that was not sent: its words go above what has been typed since, and its photos before other ones. Of what
 * can't go together the later stays, and the user hears why the other one is gone.
 */
export function mergeIntoDraft(key: string, { text, attachments }: { text: string; attachments: Attachments }): void {
  prependToDraft(text, key);
  const present = readAttachments(key);
  const hasDocument = Boolean(present.document ?? present.uploading);
  const pictures = [...attachments.pictures, ...present.pictures];
  const limit = maxPicturesOf('chat');
  if (!hasAttachments(attachments) || !(hasDocument || hasAttachments(present))) setAttachmentsIfNone(key, attachments);
  else if (attachments.document && hasDocument) toasts.errorToast(translate('common:can_upload_only_one_document'));
  else if (attachments.document) toasts.errorToast(translate('common:cannot_upload_document_with_images'));
  else if (hasDocument) toasts.errorToast(translate('common:cannot_upload_images_with_document'));
  else {
    updateAttachedPictures(key, () => pictures.slice(0, limit));
    if (pictures.length > limit) toasts.errorToast(translate('chat:too_many_files', { count: limit }));
  }
}

const isSameFile = (one: File, other: File) =>
  one.name === other.name && one.size === other.size && one.lastModified === other.lastModified;

/** Also where they were attached twice. */
export function haveSamePictures({ images: ones = [] }: ChatMessage, { images: others = [] }: ChatMessage): boolean {
  const isSame = (one: Photo, other: Photo) =>
    one.id === other.id || Boolean(one.file && other.file && isSameFile(one.file, other.file));
  return (
    ones.length === others.length &&
    ones.every((address, place) => isSame(photoAt(address), photoAt(others[place] as string)))
  );
}

function attachPicture(key: string, file: File): void {
  const { pictures, aside } = readAttachments(key);
  if (pictures.some((picture) => picture.file && isSameFile(picture.file, file))) return;
  updateAttachments(key, { pictures: [...pictures, keepFile(file)], aside: [] });
  void deleteUnusedPhotos(photoIdsOf(aside));
}

/** For a composer that gives its pictures an order of their own. */
export const updateAttachedPictures = (key: string, arrange: (pictures: readonly Photo[]) => readonly Photo[]): void =>
  updateAttachments(key, { pictures: arrange(readAttachments(key).pictures) });

/** The only picture, until it is sent or left. What is laid aside for it are the user's own photos. */
export function replacePicturesTemporarily(key: string, picture: Photo): void {
  restoreReplacedPictures(key);
  const own = readAttachments(key).pictures.filter((photo) => !isRemotePhoto(photo));
  updateAttachments(key, { pictures: [picture], aside: own });
}

export function restoreReplacedPictures(key: string): void {
  const { pictures, aside } = readAttachments(key);
  if (aside.length === 0) return;
  updateAttachments(key, { pictures: aside, aside: [] });
  void deleteUnusedPhotos(photoIdsOf(pictures));
}

/** For files that are still on their way to the composer: what is sent there waits for them. */
export async function registerFileLoading<Fetched>(key: string, fetched: Promise<Fetched>): Promise<Fetched> {
  const count = (by: number) => updateAttachments(key, { loadingCount: readAttachments(key).loadingCount + by });
  count(1);
  return fetched.finally(() => count(-1));
}

/** What went with a question, for asking it in other words. */
export function reusePicturesOf({ images = [] }: ChatMessage): Photo[] {
  const pictures = images.map(photoAt);
  storePhotosAgain(photoIdsOf(pictures));
  return pictures;
}

/** Resolves with what came of it: the user may have removed the document before the service had read it. */
export async function attachDocument(
  key: string,
  fileName: string,
  read: (isAwaited: () => boolean) => Promise<ParsedDocument>,
): Promise<'attached' | 'refused' | 'removed'> {
  const uploading = toFileLabel(fileName);
  const isAwaited = () => readAttachments(key).uploading === uploading;
  updateAttachments(key, { uploading });
  try {
    const { text, fileId } = await read(isAwaited);
    if (!isAwaited()) return 'removed';
    const textId = keepFile(new File([text], fileName)).id;
    updateAttachments(key, { document: { ...uploading, text, fileId, textId }, uploading: null });
    return 'attached';
  } catch (failure) {
    if (!isAwaited()) return 'removed';
    updateAttachments(key, { uploading: null });
    toastFailure(failure);
    return 'refused';
  }
}

const ONLINE_CHECK_MS = 3000;
const MAX_UPLOAD_ATTEMPTS = 3;

/** In a tunnel it waits for the line, as a photo does: its question would go without it, and be paid for. */
async function uploadWithRetry(file: File, isAwaited: () => boolean): Promise<ParsedDocument> {
  for (let uploads = 1; ; uploads += 1) {
    try {
      return await parseFile({ file, lang: currentLanguage() });
    } catch (failure) {
      if (toHttpError(failure).isAnswered || uploads === MAX_UPLOAD_ATTEMPTS) throw failure;
      do await sleep(ONLINE_CHECK_MS);
      while (navigator.onLine === false && isAwaited());
      if (!isAwaited()) throw failure;
    }
  }
}

const uploadDocument = (key: string, file: File) =>
  attachDocument(key, file.name, (isAwaited) => uploadWithRetry(file, isAwaited));

async function carryOutSteps(key: string, steps: AttachmentStep[]): Promise<void> {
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
  carryOutSteps(key, planAttachments([...files], countAttached(key), kind));

export const attachDroppedFiles = (key: string, files: Iterable<File>, kind: AttachmentKind = 'chat'): Promise<void> =>
  carryOutSteps(key, planDroppedFiles([...files], countAttached(key), kind));

/** Text comes with a picture of itself from some programs: then the text is meant. */
export function pastePicture(key: string, event: ClipboardEvent, kind: AttachmentKind = 'chat'): void {
  const { items, types } = event.clipboardData;
  const picture = [...items].find(({ type }) => type.startsWith('image/'))?.getAsFile();
  if (!picture || types.includes('text/plain')) return;
  event.preventDefault();
  void registerFileLoading(key, copyFilesToMemory([picture])).then((files) => attachFiles(key, files, kind));
}

export function removePicture(key: string, removed: Photo): void {
  updateAttachedPictures(key, (pictures) => pictures.filter((picture) => picture !== removed));
  void deleteUnusedPhotos([removed.id]);
}

/** A document that is still being read is given up too. */
export function removeDocument(key: string): void {
  const { document } = readAttachments(key);
  updateAttachments(key, { document: null, uploading: null });
  if (document) void deleteUnusedPhotos([document.textId]);
}

/** What the service sees in the pictures, or its answer to the question about them. */
export async function describePictures(
  chatId: number,
  pictures: readonly Photo[],
  question: string,
  options?: SendOptions,
): Promise<string> {
  const files = photoFilesOf(pictures);
  const imageUrls = pictures.filter(isRemotePhoto).map(({ url }) => url);
  const request = {
    mode: 'no_text',
    chatContextId: chatId,
    lang: currentLanguage(),
    files,
    imageUrls,
    caption: question,
  } as const;
  return (await recognizeImage(request, options)).text ?? '';
}
