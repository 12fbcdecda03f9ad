import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { CloseIcon } from '~/foundation/ui/icons/CloseIcon';
import styles from './RemoveFileButton.module.css';

/** The cross on the corner of a file that goes with the next request. Its tile has to be `position: relative`. */
export function RemoveFileButton({ name, onClick }: { name: string; onClick: () => void }) {
  const { t } = useLanguage();
  return (
    <IconButton
      className={styles.remove}
      label={`${t('common:delete')}: ${name}`}
      // The text keeps the focus.
      onMouseDown={(event) => event.preventDefault()}
      onClick={onClick}
    >
      <CloseIcon size="14px" color="currentColor" />
    </IconButton>
  );
}
