// The attachments of a draft as the browser stores them: ids instead of files.
import { translate } from '~/foundation/shell/language';
import { toasts } from '~/foundation/ui/toasts/toasts';
import type { AttachmentState, Attachments, UploadedDocument } from './attachments';
import { findPhotos, photoIdsOf } from './keptFiles';

/**
 * The ids of attached pictures, and the attached document without its text. Stored in the browser with drafts and with
 * questions under way (local storage, `chatInputDraft …`), so the fields keep their names.
 */
export interface KeptAttachments {
  pictures: readonly string[];
  aside?: readonly string[];
  document: Omit<UploadedDocument, 'text'> | null;
}

/**
 * The attachments of a message. While a picture that the user wants to animate replaces the attached photos, `aside`
 * contains those photos.
 */
type Attached = Attachments & Partial<Pick<AttachmentState, 'aside' | 'uploading'>>;

const withoutText = ({ text: _, ...document }: UploadedDocument) => document;

/**
 * Returns what the browser stores for these attachments, or undefined if there are none. A document that is still being
 * uploaded is stored without ids. So if a reload cuts off the upload, `loadKeptAttachments` tells the user.
 */
export function toKeptAttachments({ pictures, aside = [], document, uploading }: Attached) {
  const kept = uploading ? { ...uploading, fileId: '', textId: '' } : document && withoutText(document);
  if (pictures.length === 0 && aside.length === 0 && !kept) return undefined;
  return { pictures: photoIdsOf(pictures), aside: photoIdsOf(aside), document: kept } satisfies KeptAttachments;
}

async function loadKeptDocument(kept: KeptAttachments['document']): Promise<UploadedDocument | null | undefined> {
  if (!kept) return null;
  const [found] = (await findPhotos([kept.textId])) ?? [];
  const text = await found?.file?.text().catch(() => undefined);
  return text === undefined ? undefined : { ...kept, text };
}

/**
 * Loads the attachments of a stored draft. If one of the message's files is no longer stored, tells the user and
 * returns no attachments, because the message would mean something else with only some of its files.
 */
export async function loadKeptAttachments(kept: KeptAttachments): Promise<Attached | undefined> {
  const [pictures, aside = [], document] = await Promise.all([
    findPhotos(kept.pictures),
    findPhotos(kept.aside ?? []),
    loadKeptDocument(kept.document),
  ]);
  if (pictures && document !== undefined) return { pictures, aside, document };
  toasts.errorToast(translate('common:error_upload_files'));
  return undefined;
}
