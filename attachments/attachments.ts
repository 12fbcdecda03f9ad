// The photos and the document that go with the next message, picture or film. They belong to the same key as its text: a
// chat's, that of an edited message, or that of the tab in which pictures or films are made.
import type { ClipboardEvent } from 'react';
import { create } from 'zustand';
import { type ParsedDocument, parseFile, recognizeImage } from '~/foundation/api/fileApi';
import { sleep } from '~/foundation/format/sleep';
import type { SendOptions } from '~/foundation/http/httpClient';
import { toHttpError } from '~/foundation/http/httpError';
import { currentLanguage, translate } from '~/foundation/shell/language';
import { copyFiles } from '~/foundation/ui/chosenFiles';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { fillComposer, moveDraft, readDraft } from '~/messages/composer/composerDraft';
import type { ChatMessage } from '~/messages/types';
import {
  type AttachmentKind,
  type AttachmentStep,
  type FileLabel,
  labelFile,
  maxPicturesOf,
  planAttachments,
  planDrop,
} from './attachmentRules';
import { filesOf, idsOf, isElsewhere, keepAgain, keepFile, type Photo, photoAt, tidyPhotos } from './keptFiles';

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
  coming: number;
  /** The document that the service is reading. */
  uploading: FileLabel | null;
}

const NOTHING: AttachmentState = { ...NO_ATTACHMENTS, aside: [], coming: 0, uploading: null };

export const attachmentStore = create<Record<string, AttachmentState>>(() => ({}));

/** By the key that a composer had before: files may still be on their way there. */
const laterKeys = new Map<string, string>();
const keyNow = (key: string): string => laterKeys.get(key) ?? key;

export const readAttachments = (key: string): AttachmentState => attachmentStore.getState()[keyNow(key)] ?? NOTHING;

export const useAttachments = (key: string): AttachmentState => attachmentStore((state) => state[key] ?? NOTHING);

const change = (key: string, changes: Partial<AttachmentState>): void =>
  attachmentStore.setState({ [keyNow(key)]: { ...readAttachments(key), ...changes } });

/** For a composer that gets another key while it is open: its words go along. */
export function moveComposer(from: string, to: string): void {
  if (readDraft(from)) moveDraft(from, to);
  const { [from]: state, ...others } = attachmentStore.getState();
  if (!state || from === to) return;
  laterKeys.set(from, to);
  attachmentStore.setState({ ...others, [to]: state }, true);
}

/** A document that is being read, or files that are being fetched. */
export const isAttaching = ({ uploading, coming }: AttachmentState): boolean => uploading !== null || coming > 0;

export const hasAttachments = ({ pictures, document }: Attachments): boolean =>
  pictures.length > 0 || document !== null;

/** For the message that is being sent: hands out what is attached, and nothing is but what was laid aside. */
export function takeAttachments(key: string): Attachments {
  const state = readAttachments(key);
  const { pictures, document, aside } = state;
  // Each change has all drafts written down.
  if (state !== NOTHING) change(key, { pictures: aside, aside: [], document: null });
  return { pictures, document };
}

/** Attaches again what a refused message took with it, unless the user has attached something else meanwhile. */
export function returnAttachments(key: string, attachments: Partial<AttachmentState>): void {
  const present = readAttachments(key);
  if (!hasAttachments(present) && !present.uploading) change(key, attachments);
}

/**
 * For a message that was not sent: its words go above what has been typed since, and its photos before other ones. Of what
 * can't go together the later stays, and the user hears why the other one is gone.
 */
export function returnToComposer(key: string, { text, attachments }: { text: string; attachments: Attachments }): void {
  fillComposer(text, key);
  const present = readAttachments(key);
  const hasDocument = Boolean(present.document ?? present.uploading);
  const pictures = [...attachments.pictures, ...present.pictures];
  const limit = maxPicturesOf('chat');
  if (!hasAttachments(attachments) || !(hasDocument || hasAttachments(present))) returnAttachments(key, attachments);
  else if (attachments.document && hasDocument) toasts.errorToast(translate('common:can_upload_only_one_document'));
  else if (attachments.document) toasts.errorToast(translate('common:cannot_upload_document_with_images'));
  else if (hasDocument) toasts.errorToast(translate('common:cannot_upload_images_with_document'));
  else {
    arrangePictures(key, () => pictures.slice(0, limit));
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
  change(key, { pictures: [...pictures, keepFile(file)], aside: [] });
  void tidyPhotos(idsOf(aside));
}

/** For a composer that gives its pictures an order of their own. */
export const arrangePictures = (key: string, arrange: (pictures: readonly Photo[]) => readonly Photo[]): void =>
  change(key, { pictures: arrange(readAttachments(key).pictures) });

/** The only picture, until it is sent or left. What is laid aside for it are the user's own photos. */
export function attachInPlace(key: string, picture: Photo): void {
  bringBackAside(key);
  const own = readAttachments(key).pictures.filter((photo) => !isElsewhere(photo));
  change(key, { pictures: [picture], aside: own });
}

export function bringBackAside(key: string): void {
  const { pictures, aside } = readAttachments(key);
  if (aside.length === 0) return;
  change(key, { pictures: aside, aside: [] });
  void tidyPhotos(idsOf(pictures));
}

/** For files that are still on their way to the composer: what is sent there waits for them. */
export async function awaitFiles<Fetched>(key: string, fetched: Promise<Fetched>): Promise<Fetched> {
  const count = (by: number) => change(key, { coming: readAttachments(key).coming + by });
  count(1);
  return fetched.finally(() => count(-1));
}

/** What went with a question, for asking it in other words. */
export function picturesOf({ images = [] }: ChatMessage): Photo[] {
  const pictures = images.map(photoAt);
  keepAgain(idsOf(pictures));
  return pictures;
}

/** Resolves with what came of it: the user may have removed the document before the service had read it. */
export async function attachDocument(
  key: string,
  fileName: string,
  read: (isAwaited: () => boolean) => Promise<ParsedDocument>,
): Promise<'attached' | 'refused' | 'removed'> {
  const uploading = labelFile(fileName);
  const isAwaited = () => readAttachments(key).uploading === uploading;
  change(key, { uploading });
  try {
    const { text, fileId } = await read(isAwaited);
    if (!isAwaited()) return 'removed';
    const textId = keepFile(new File([text], fileName)).id;
    change(key, { document: { ...uploading, text, fileId, textId }, uploading: null });
    return 'attached';
  } catch (failure) {
    if (!isAwaited()) return 'removed';
    change(key, { uploading: null });
    toastFailure(failure);
    return 'refused';
  }
}

const LINE_LOOK_MS = 3000;
const MOST_UPLOADS = 3;

/** In a tunnel it waits for the line, as a photo does: its question would go without it, and be paid for. */
async function uploadOnceOnline(file: File, isAwaited: () => boolean): Promise<ParsedDocument> {
  for (let uploads = 1; ; uploads += 1) {
    try {
      return await parseFile({ file, lang: currentLanguage() });
    } catch (failure) {
      if (toHttpError(failure).isAnswered || uploads === MOST_UPLOADS) throw failure;
      do await sleep(LINE_LOOK_MS);
      while (navigator.onLine === false && isAwaited());
      if (!isAwaited()) throw failure;
    }
  }
}

const uploadDocument = (key: string, file: File) =>
  attachDocument(key, file.name, (isAwaited) => uploadOnceOnline(file, isAwaited));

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
  void awaitFiles(key, copyFiles([picture])).then((files) => attachFiles(key, files, kind));
}

export function removePicture(key: string, removed: Photo): void {
  arrangePictures(key, (pictures) => pictures.filter((picture) => picture !== removed));
  void tidyPhotos([removed.id]);
}

/** A document that is still being read is given up too. */
export function removeDocument(key: string): void {
  const { document } = readAttachments(key);
  change(key, { document: null, uploading: null });
  if (document) void tidyPhotos([document.textId]);
}

/** What the service sees in the pictures, or its answer to the question about them. */
export async function describePictures(
  chatId: number,
  pictures: readonly Photo[],
  question: string,
  options?: SendOptions,
): Promise<string> {
  const files = filesOf(pictures);
  const imageUrls = pictures.filter(isElsewhere).map(({ url }) => url);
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
