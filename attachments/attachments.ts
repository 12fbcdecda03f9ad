// The pictures and the document that go with the next message, picture or film. They have the same key as the draft's
// text: the key of a chat, of an edited message, or of the tab in which pictures or films are made.
import type { ClipboardEvent } from 'react';
import { create } from 'zustand';
import { type ParsedDocument, parseFile, recognizeImage } from '~/foundation/api/fileApi';
import { sleep } from '~/foundation/format/sleep';
import type { RequestOptions } from '~/foundation/http/httpClient';
import { type HttpError, toHttpError } from '~/foundation/http/httpError';
import { currentLanguage, translate } from '~/foundation/shell/language';
import { IMPATIENCE_MS } from '~/foundation/ui/accidentalPresses';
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
  deleteUnusedFiles,
  isRemotePhoto,
  keepFile,
  type Photo,
  photoAt,
  photoFilesOf,
  photoIdsOf,
  storeFilesAgain,
} from './keptFiles';

/**
 * A document that the service has read. All fields except `text` are stored in the browser with the draft, so they keep
 * their names.
 */
export interface UploadedDocument extends FileLabel {
  fileId: string;
  text: string;
  /**
   * The id of the text in IndexedDB, where photos are stored too. A long text doesn't fit into the draft's own entry.
   */
  textId: string;
}

/** The pictures and the document of a message that isn't sent yet. */
export interface Attachments {
  pictures: readonly Photo[];
  document: UploadedDocument | null;
}

export const NO_ATTACHMENTS: Attachments = { pictures: [], document: null };

/** The attachments of a composer, including those that aren't ready yet. */
export interface AttachmentState extends Attachments {
  /** The user's own photos, while `replacePicturesTemporarily` has replaced them by another picture. */
  aside: readonly Photo[];
  /** How many groups of files are being loaded for this composer at the moment. */
  loadingCount: number;
  /** The document that the service is reading. */
  uploading: FileLabel | null;
  /** Why the last document couldn't be attached, until the user attaches another file or sends a question. */
  refusal: HttpError | null;
}

const EMPTY_ATTACHMENT_STATE: AttachmentState = {
  ...NO_ATTACHMENTS,
  aside: [],
  loadingCount: 0,
  uploading: null,
  refusal: null,
};

/** The attachments of all composers, by draft key. */
export const attachmentStore = create<Record<string, AttachmentState>>(() => ({}));

/** The new key of each composer whose key has changed, because files may still arrive for the old key. */
const newKeyByOldKey = new Map<string, string>();
const presentKeyOf = (key: string): string => newKeyByOldKey.get(key) ?? key;

/** Returns the present attachments of the composer with this draft key. */
export const readAttachments = (key: string): AttachmentState =>
  attachmentStore.getState()[presentKeyOf(key)] ?? EMPTY_ATTACHMENT_STATE;

/** Returns a composer's attachments, and renders the component again when they change. */
export const useAttachments = (key: string): AttachmentState =>
  attachmentStore((state) => state[key] ?? EMPTY_ATTACHMENT_STATE);

const updateAttachments = (key: string, changes: Partial<AttachmentState>): void =>
  attachmentStore.setState({ [presentKeyOf(key)]: { ...readAttachments(key), ...changes } });

/** Moves text and attachments to another key, for a composer that gets a new key while it is open. */
export function moveDraftWithAttachments(from: string, to: string): void {
  if (readDraft(from)) moveDraft(from, to);
  const { [from]: state, ...others } = attachmentStore.getState();
  if (!state || from === to) return;
  newKeyByOldKey.set(from, to);
  attachmentStore.setState({ ...others, [to]: state }, true);
}

/** Returns whether the service is reading a document, or files are still being loaded. */
export const isAttaching = ({ uploading, loadingCount }: AttachmentState): boolean =>
  uploading !== null || loadingCount > 0;

export const hasAttachments = ({ pictures, document }: Attachments): boolean =>
  pictures.length > 0 || document !== null;

/** The time of the event that is being handled. Events that have waited for a busy page still have their own time. */
const eventTime = (): number => window.event?.timeStamp ?? performance.now();

/** When `takeAttachments` has last returned photos to a composer. */
let photosReturnedAt = Number.NEGATIVE_INFINITY;

/**
 * Tells whether photos have just returned to a composer. If the user presses "Send" twice, the first press returns the
 * photos, and the second press must not order anything from them.
 */
export const havePhotosJustReturned = (): boolean => eventTime() - photosReturnedAt < IMPATIENCE_MS;

/**
 * Returns the attachments for a message that is being sent, and removes them from the composer. Photos that
 * `replacePicturesTemporarily` has replaced return to the composer.
 */
export function takeAttachments(key: string): Attachments {
  const state = readAttachments(key);
  const { pictures, document, aside } = state;
  if (aside.length > 0) photosReturnedAt = eventTime();
  // Skip the update if nothing is attached, because each update stores all drafts again.
  if (state !== EMPTY_ATTACHMENT_STATE) updateAttachments(key, { pictures: aside, aside: [], document: null });
  return { pictures, document };
}

/**
 * Attaches files again, for example those of a refused message or of a stored draft. Does nothing if the user has
 * attached something else meanwhile.
 */
export function setAttachmentsIfNone(key: string, attachments: Partial<AttachmentState>): void {
  const present = readAttachments(key);
  if (!hasAttachments(present) && !present.uploading) updateAttachments(key, attachments);
}

/**
 * Adds the text and files of an unsent message to a composer, before the text and files that are already there. If one
 * message can't contain all these files, some are left out, and a toast tells the user why.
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

/**
 * Returns whether two messages have the same pictures in the same order. Two files count as the same picture if their
 * name, size and date are equal.
 */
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
  updateAttachments(key, { pictures: [...pictures, keepFile(file)], aside: [], refusal: null });
  void deleteUnusedFiles(photoIdsOf(aside));
}

/** Changes the list of attached pictures, for example their order. */
export const updateAttachedPictures = (key: string, arrange: (pictures: readonly Photo[]) => readonly Photo[]): void =>
  updateAttachments(key, { pictures: arrange(readAttachments(key).pictures) });

/**
 * Replaces the attached photos by a picture that the user wants to animate. `takeAttachments` and
 * `restoreReplacedPictures` bring the photos back. If the user attaches another picture before that, the photos are
 * lost.
 */
export function replacePicturesTemporarily(key: string, picture: Photo): void {
  restoreReplacedPictures(key);
  const own = readAttachments(key).pictures.filter((photo) => !isRemotePhoto(photo));
  updateAttachments(key, { pictures: [picture], aside: own });
}

/** Brings back the photos that `replacePicturesTemporarily` has replaced. */
export function restoreReplacedPictures(key: string): void {
  const { pictures, aside } = readAttachments(key);
  if (aside.length === 0) return;
  updateAttachments(key, { pictures: aside, aside: [] });
  void deleteUnusedFiles(photoIdsOf(pictures));
}

/** Marks a composer as loading files until `fetched` settles. Nothing can be sent from the composer until then. */
export async function registerFileLoading<Fetched>(key: string, fetched: Promise<Fetched>): Promise<Fetched> {
  const count = (by: number) => updateAttachments(key, { loadingCount: readAttachments(key).loadingCount + by });
  count(1);
  return fetched.finally(() => count(-1));
}

/**
 * Returns the pictures of a question that the user has edited. Stores them in the browser again, because they may have
 * been deleted there after the question was sent.
 */
export function reusePicturesOf({ images = [] }: ChatMessage): Photo[] {
  const pictures = images.map(photoAt);
  storeFilesAgain(photoIdsOf(pictures));
  return pictures;
}

/** Attaches a document once the service has read it. Resolves with 'removed' if the user has removed it before that. */
export async function attachDocument(
  key: string,
  fileName: string,
  read: (isAwaited: () => boolean) => Promise<ParsedDocument>,
): Promise<'attached' | 'refused' | 'removed'> {
  const uploading = toFileLabel(fileName);
  const isAwaited = () => readAttachments(key).uploading === uploading;
  updateAttachments(key, { uploading, refusal: null });
  try {
    const { text, fileId } = await read(isAwaited);
    if (!isAwaited()) return 'removed';
    const textId = keepFile(new File([text], fileName)).id;
    updateAttachments(key, { document: { ...uploading, text, fileId, textId }, uploading: null });
    return 'attached';
  } catch (failure) {
    if (!isAwaited()) return 'removed';
    updateAttachments(key, { uploading: null, refusal: toHttpError(failure) });
    toastFailure(failure);
    return 'refused';
  }
}

/** Removes the error of a refused document, because the user goes on without it. */
export function clearRefusal(key: string): void {
  if (readAttachments(key).refusal) updateAttachments(key, { refusal: null });
}

const ONLINE_CHECK_MS = 3000;
const MAX_UPLOAD_ATTEMPTS = 3;

/**
 * Uploads a document. After a connection failure, waits until the device is online and tries again, up to two times.
 * Otherwise the user could send the question, and pay for it, without its document.
 */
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

/** Attaches files to a composer. `planAttachments` decides which ones, and what the user is told about the others. */
export const attachFiles = (key: string, files: Iterable<File>, kind: AttachmentKind = 'chat'): Promise<void> =>
  carryOutSteps(key, planAttachments([...files], countAttached(key), kind));

/** Attaches files dropped on the page. Unlike with `attachFiles`, a document doesn't replace an attached one. */
export async function attachDroppedFiles(
  key: string,
  files: Promise<File[]>,
  kind: AttachmentKind = 'chat',
): Promise<void> {
  const loaded = await registerFileLoading(key, files);
  await carryOutSteps(key, planDroppedFiles(loaded, countAttached(key), kind));
}

/**
 * Attaches a picture from the clipboard. Office programs copy a text together with a picture of it, and then the user
 * wants to paste the text. These programs offer the text as HTML, too. If there is only plain text, it is the name of a
 * copied file, which Macs add.
 */
export function pastePicture(key: string, event: ClipboardEvent, kind: AttachmentKind = 'chat'): void {
  const { items, types } = event.clipboardData;
  const picture = [...items].find(({ type }) => type.startsWith('image/'))?.getAsFile();
  if (!picture || (types.includes('text/plain') && types.includes('text/html'))) return;
  event.preventDefault();
  void registerFileLoading(key, copyFilesToMemory([picture])).then((files) => attachFiles(key, files, kind));
}

/** Removes an attached picture from a composer. */
export function removePicture(key: string, removed: Photo): void {
  updateAttachedPictures(key, (pictures) => pictures.filter((picture) => picture !== removed));
  void deleteUnusedFiles([removed.id]);
}

/** Removes the document, even while the service is still reading it. */
export function removeDocument(key: string): void {
  const { document } = readAttachments(key);
  updateAttachments(key, { document: null, uploading: null });
  if (document) void deleteUnusedFiles([document.textId]);
}

/** Resolves with a description of the pictures, or with the answer to the user's question about them. */
export async function describePictures(
  chatId: number,
  pictures: readonly Photo[],
  question: string,
  options?: RequestOptions,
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
