import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { CloseIcon } from '~/foundation/ui/icons/CloseIcon';
import styles from './RemoveFileButton.module.css';

/** The cross that removes an attached file. The element around the file must have `position: relative`. */
export function RemoveFileButton({ name, onClick }: { name: string; onClick: () => void }) {
  const { t } = useLanguage();
  return (
    <IconButton
      className={styles.remove}
      label={`${t('common:delete')}: ${name}`}
      // Keeps the focus in the text field.
      onMouseDown={(event) => event.preventDefault()}
      onClick={onClick}
    >
      <CloseIcon size="14px" color="currentColor" />
    </IconButton>
  );
}
