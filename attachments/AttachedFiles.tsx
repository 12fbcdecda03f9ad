// Shows the files that go with the next message, above its text.
import type { ReactNode } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { RemoveFileButton } from '~/foundation/ui/controls/RemoveFileButton';
import styles from './AttachedFiles.module.css';
import { type FileLabel, maxPicturesOf } from './attachmentRules';
import { removeDocument, removePicture, useAttachments } from './attachments';
import { type AttachmentTarget, FileChooser } from './FileChooser';

/** Shows the pictures and the document that are attached to a message before it is sent. */
export function AttachedFiles({ draftKey, kind = 'chat' }: AttachmentTarget) {
  const { t } = useLanguage();
  // `loadingCount` covers files that are still being read on the device, `uploading` a document
  // that the service is reading. Both can be set while older attachments are still there.
  const { pictures, document, uploading, loadingCount } = useAttachments(draftKey);
  // During an upload, `attachDocument` leaves the earlier document in the state, so the new one
  // must win here. If the service refuses it, `uploading` becomes null and the earlier document is
  // shown again.
  const shownDocument = uploading ?? document;

  // However many groups are loading, one spinner tile stands for them. The "+" tile disappears
  // once a document is shown or the limit is reached: a chat with 9 pictures still has it, one
  // with 10 doesn't.
  return (
    <ul className={styles.strip}>
      {shownDocument && (
        <AttachedFile name={shownDocument.name} onRemove={() => removeDocument(draftKey)}>
          <DocumentTile document={shownDocument} isUploading={uploading !== null} />
        </AttachedFile>
      )}
      {pictures.map((picture) => (
        <AttachedFile key={picture.id} name={picture.name} onRemove={() => removePicture(draftKey, picture)}>
          <img src={picture.url} alt={picture.name} />
        </AttachedFile>
      ))}
      {loadingCount > 0 && (
        <li className={styles.tile}>
          <div className={styles.document} data-uploading>
            <UploadSpinner />
          </div>
        </li>
      )}
      {!shownDocument && pictures.length < maxPicturesOf(kind) && (
        <li>
          <FileChooser draftKey={draftKey} kind={kind} label={t('chat:add_file')} className={styles.add}>
            +
          </FileChooser>
        </li>
      )}
    </ul>
  );
}

/**
 * The spinner has no text, so its label is what a screen reader can announce.
 */
function UploadSpinner() {
  const { t } = useLanguage();
  return <span className={styles.spinner} role="status" aria-label={t('chat:file_uploading')} />;
}

function DocumentTile({ document: { name, format }, isUploading }: { document: FileLabel; isUploading: boolean }) {
  const { t } = useLanguage();
  // React would write `false` into a data attribute as the text "false", so `undefined` is needed
  // to leave the attribute out.
  return (
    <div className={styles.document} data-uploading={isUploading || undefined}>
      {isUploading ? <UploadSpinner /> : <b>{format ?? t('chat:file')}</b>}
      <span title={name}>{name}</span>
    </div>
  );
}

/**
 * The caller supplies the removal, because `removePicture` needs the photo object itself, while
 * `removeDocument` needs just the draft key and also ends a running upload.
 */
function AttachedFile({ name, onRemove, children }: { name: string; onRemove: () => void; children: ReactNode }) {
  return (
    <li className={styles.tile}>
      {children}
      <RemoveFileButton name={name} onClick={onRemove} />
    </li>
  );
}
