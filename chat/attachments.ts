// The pictures and the document that go with the next message.

import { create } from 'zustand';
import { parseFile, recognizeImage } from '~/foundation/api/fileApi';
import { currentLanguage, translate } from '~/foundation/shell/language';
import { toastFailure, toasts } from '~/foundation/ui/toasts';
import {
  type AttachmentPlace,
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

interface AttachmentState extends Attachments {
  /** The document that the service is reading. */
  uploading: FileLabel | null;
}

const NOTHING: AttachmentState = { pictures: [], document: null, uploading: null };

export const attachmentStore = create<AttachmentState>(() => NOTHING);

export const hasAttachments = ({ pictures, document }: Attachments): boolean =>
  pictures.length > 0 || document !== null;

/** For the message that is being sent: hands out what is attached, and nothing is attached any more. */
export function takeAttachments(): Attachments {
  const { pictures, document } = attachmentStore.getState();
  attachmentStore.setState(NOTHING);
  return { pictures, document };
}

/** Attaches again what a refused message took with it, unless the user has attached something else meanwhile. */
export function returnAttachments(attachments: Attachments): void {
  const state = attachmentStore.getState();
  if (!hasAttachments(state) && !state.uploading) attachmentStore.setState(attachments);
}

const isSameFile = (one: File, other: File) =>
  one.name === other.name && one.size === other.size && one.lastModified === other.lastModified;

function attachPicture(file: File): void {
  const { pictures } = attachmentStore.getState();
  if (pictures.some((picture) => isSameFile(picture.file, file))) return;
  attachmentStore.setState({ pictures: [...pictures, { file, url: URL.createObjectURL(file) }] });
}

/** False when the service could not read the document. */
async function uploadDocument(file: File): Promise<boolean> {
  const uploading = labelFile(file.name);
  const isAwaited = () => attachmentStore.getState().uploading === uploading;
  attachmentStore.setState({ uploading });
  try {
    const { text, fileId } = await parseFile({ file, lang: currentLanguage() });
    if (isAwaited()) attachmentStore.setState({ document: { ...uploading, text, fileId }, uploading: null });
    return true;
  } catch (failure) {
    if (!isAwaited()) return true;
    attachmentStore.setState({ uploading: null });
    toastFailure(failure);
    return false;
  }
}

async function carryOut(steps: AttachmentStep[]): Promise<void> {
  for (const step of steps) {
    if (step.do === 'refuse') toasts.errorToast(translate(step.reason, { count: step.count ?? 0 }));
    else if (step.do === 'attach') attachPicture(step.picture);
    else if (await uploadDocument(step.document)) return;
  }
}

function countAttached() {
  const { pictures, document, uploading } = attachmentStore.getState();
  return { pictureCount: pictures.length, hasDocument: Boolean(document ?? uploading) };
}

export const attachFiles = (files: Iterable<File>, place?: AttachmentPlace): Promise<void> =>
  carryOut(planAttachments([...files], countAttached(), place));

export const dropFiles = (files: Iterable<File>, place?: AttachmentPlace): Promise<void> =>
  carryOut(planDrop([...files], countAttached(), place));

export function removePicture(url: string): void {
  URL.revokeObjectURL(url);
  attachmentStore.setState(({ pictures }) => ({ pictures: pictures.filter((picture) => picture.url !== url) }));
}

/** A document that is still being read is given up too. */
export const removeDocument = (): void => attachmentStore.setState({ document: null, uploading: null });

/** What the service sees in the pictures, or its answer to the question about them. */
export async function describePictures(chatId: number, pictures: AttachedPicture[], question: string): Promise<string> {
  const files = pictures.map(({ file }) => file);
  const request = {
    mode: 'no_text',
    chatContextId: chatId,
    lang: currentLanguage(),
    files,
    caption: question,
  } as const;
  return (await recognizeImage(request)).text ?? '';
}
