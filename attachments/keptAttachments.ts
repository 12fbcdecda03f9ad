// What is attached, as the browser keeps it beside the words: by ids.
import { translate } from '~/foundation/shell/language';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { type AttachmentState, type Attachments, hasAttachments, type UploadedDocument } from './attachments';
import { findPhotos, photoIdsOf } from './keptFiles';

export interface KeptAttachments {
  pictures: readonly string[];
  aside?: readonly string[];
  document: Omit<UploadedDocument, 'text'> | null;
}

/** What the next request takes with it, and what waits behind that. */
type Attached = Attachments & Partial<Pick<AttachmentState, 'aside'>>;

const withoutText = ({ text: _, ...document }: UploadedDocument) => document;

export function toKeptAttachments({ pictures, aside = [], document }: Attached): KeptAttachments | undefined {
  if (!hasAttachments({ pictures, document }) && aside.length === 0) return undefined;
  return { pictures: photoIdsOf(pictures), aside: photoIdsOf(aside), document: document && withoutText(document) };
}

async function loadKeptDocument(kept: KeptAttachments['document']): Promise<UploadedDocument | null | undefined> {
  if (!kept) return null;
  const [found] = (await findPhotos([kept.textId])) ?? [];
  const text = await found?.file?.text().catch(() => undefined);
  return text === undefined ? undefined : { ...kept, text };
}

/** Nothing when a file is gone, and the user is told: with what is left, a message would ask for something else. */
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
