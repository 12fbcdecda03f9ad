/*
 * Passes its draft key and kind unchanged to `FileChooser`, which opens the file dialog and
 * attaches the files, and adds a label, a style and an icon.
 */
import { useLanguage } from '~/foundation/shell/language';
import { AttachIcon } from '~/foundation/ui/icons/AttachIcon';
import styles from './AttachButton.module.css';
import { type AttachmentTarget, FileChooser } from './FileChooser';

/** Shows the composer's button that attaches files. */
export function AttachButton(target: AttachmentTarget) {
  const { t } = useLanguage();
  return (
    <FileChooser {...target} label={t('chat:upload_file')} className={styles.button} testId="attach_file">
      <AttachIcon size="22px" color="currentColor" />
    </FileChooser>
  );
}
