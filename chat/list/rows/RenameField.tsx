import { type FormEvent, useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { CheckmarkIcon } from '~/foundation/ui/icons/CheckmarkIcon';
import { isComposing } from '~/foundation/ui/sendKey';
import { renameChat } from '../../changes/chatChanges';
import { listState, setNewTitle, stopRenaming } from '../listActivity';
import styles from './RenameField.module.css';

const MAX_LENGTH = 40;

interface RenameFieldProps {
  chatKey: string;
  title: string;
}

/** Replaces the row of a chat while the user renames the chat. */
export function RenameField({ chatKey, title }: RenameFieldProps) {
  const { t } = useLanguage();
  const draft = listState(({ newTitles }) => newTitles.get(chatKey)) ?? title;
  /**
   * True if the user has just chosen to rename the chat. Only then the field takes the focus, because the list also
   * creates the field again when the user scrolls back to it.
   */
  const [isNew] = useState(() => listState.getState().titleFocusKey === chatKey);

  const submit = (event: FormEvent) => {
    event.preventDefault();
    if (!draft.trim()) return;
    if (draft !== title) renameChat(chatKey, draft);
    stopRenaming(chatKey);
  };

  return (
    // The service may have a title that is longer than MAX_LENGTH. If the user shortened it, but not enough, the
    // browser's validation would refuse to save it.
    <form className={styles.form} noValidate onSubmit={submit}>
      <input
        ref={isNew ? focusAndSelect : undefined}
        value={draft}
        maxLength={MAX_LENGTH}
        aria-label={t('chat:rename')}
        // Escape must end the renaming without closing the drawer around the list.
        data-mantine-stop-propagation="true"
        onChange={({ target }) => setNewTitle(chatKey, target.value)}
        onKeyDown={(event) => event.key === 'Escape' && !isComposing(event) && stopRenaming(chatKey)}
      />
      <IconButton size={28} type="submit" disabled={!draft.trim()} label={t('chat:save')}>
        <CheckmarkIcon size="16px" color="currentColor" />
      </IconButton>
    </form>
  );
}

const focusAndSelect = (field: HTMLInputElement | null) => {
  if (!field) return;
  field.focus();
  field.select();
  listState.setState({ titleFocusKey: null });
};
