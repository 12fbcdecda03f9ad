/*
 * Lists a message's documents as links that open in a new tab, and draws nothing if no document is
 * left after filtering.
 */
import { limitRenderCost } from '~/foundation/format/limitRenderCost';
import { safeHref } from '~/foundation/format/safeHref';
import { useLanguage } from '~/foundation/shell/language';
import type { Attachment, ChatMessage } from '../types';
import styles from './MessageAttachments.module.css';

/**
 * The type predicate lets `filter` narrow the element type, so a missing `file` becomes an empty
 * list of `Attachment`.
 */
const isPresent = <T,>(value: T | undefined): value is T => value !== undefined;

/**
 * `file` counts only if `files` is missing or empty. Speech recordings, attachments whose address
 * is also in `images`, and addresses that `safeHref` rejects are left out. With a PDF, a recording
 * and a picture listed in `images`, only the PDF remains.
 */
function documentsOf({ file, files, images = [] }: ChatMessage): Attachment[] {
  const all = files?.length ? files : [file].filter(isPresent);
  return all.filter(({ type, uploadUrl }) => type !== 'SPEECH' && !images.includes(uploadUrl) && safeHref(uploadUrl));
}

/** Shows links to the documents that were sent with a message. */
export function MessageAttachments({ message }: { message: ChatMessage }) {
  const { t } = useLanguage();
  const documents = documentsOf(message);
  if (documents.length === 0) return null;

  return (
    <div className={styles.attachments}>
      {documents.map(({ uploadUrl, name }) => (
        <a
          key={uploadUrl}
          href={safeHref(uploadUrl)}
          target="_blank"
          rel="noopener noreferrer"
          className={styles.document}
        >
          📋 {t('common:attached_file')}
          {name && <span>{limitRenderCost(name)}</span>}
        </a>
      ))}
    </div>
  );
}
