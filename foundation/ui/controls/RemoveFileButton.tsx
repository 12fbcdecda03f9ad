import type { MouseEvent } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { CloseIcon } from '~/foundation/ui/icons/CloseIcon';
import { focusWritingField } from './dialogFocus';
import styles from './RemoveFileButton.module.css';

/** The cross that removes an attached file. The element around the file must have `position: relative`. */
export function RemoveFileButton({ name, onClick }: { name: string; onClick: () => void }) {
  const { t } = useLanguage();

  function remove({ currentTarget }: MouseEvent) {
    // This button disappears with its file, so the focus moves on first.
    focusWritingField(currentTarget);
    onClick();
  }

  return (
    <IconButton
      className={styles.remove}
      label={`${t('common:delete')}: ${name}`}
      // Keeps the focus in the text field.
      onMouseDown={(event) => event.preventDefault()}
      onClick={remove}
    >
      <CloseIcon size="14px" color="currentColor" />
    </IconButton>
  );
}
