import type { MouseEvent } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { CloseIcon } from '~/foundation/ui/icons/CloseIcon';
import { focusWritingField, isByMouse } from './dialogFocus';
import styles from './RemoveFileButton.module.css';

/** Returns the cross of the next attached file. If the file is the last one, returns the cross of the file before it. */
function findNextCross(cross: Element): HTMLElement | undefined {
  const crosses = [...(cross.closest('ul')?.querySelectorAll<HTMLElement>('[data-remove-file]') ?? [])];
  const place = crosses.indexOf(cross as HTMLElement);
  return crosses[place + 1] ?? crosses[place - 1];
}

/** The cross that removes an attached file. The element around the file must have `position: relative`. */
export function RemoveFileButton({ name, onClick }: { name: string; onClick: () => void }) {
  const { t } = useLanguage();

  function remove({ currentTarget }: MouseEvent) {
    // This button disappears with its file, so the focus moves on first. Keyboard users stay among the files, because in
    // the text field, the next press of Enter would send the message with the files that they want to remove.
    const next = currentTarget === document.activeElement && !isByMouse() && findNextCross(currentTarget);
    if (next) next.focus();
    // Any text field, because the one in which the user edits a sent question isn't marked with `data-words`.
    else focusWritingField(currentTarget, 'textarea');
    onClick();
  }

  return (
    <IconButton
      className={styles.remove}
      data-remove-file
      label={`${t('common:delete')}: ${name}`}
      // Keeps the focus in the text field.
      onMouseDown={(event) => event.preventDefault()}
      onClick={remove}
    >
      <CloseIcon size="14px" color="currentColor" />
    </IconButton>
  );
}
