import { type KeyboardEvent, useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { AppInput } from '~/foundation/ui/controls/AppInput';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { CloseIcon } from '~/foundation/ui/icons/CloseIcon';
import { isComposing } from '~/foundation/ui/sendKey';
import { addTelegramUsers, telegramNameOf } from './assistantFields';
import styles from './TelegramAccessIdsInput.module.css';

interface TelegramAccessIdsInputProps {
  id: string;
  /** Telegram names, profile links and ids, as the user has entered them. */
  value: readonly string[];
  onChange: (users: string[]) => void;
}

/** Lets the user enter who can use an assistant's Telegram bot. */
export function TelegramAccessIdsInput({ id, value, onChange }: TelegramAccessIdsInputProps) {
  const { t } = useLanguage();
  const [text, setText] = useState('');

  const add = () => {
    if (text.trim()) onChange(addTelegramUsers(value, text));
    setText('');
  };

  const addWithKey = (event: KeyboardEvent) => {
    if ((event.key !== 'Enter' && event.key !== ' ') || isComposing(event)) return;
    event.preventDefault();
    add();
  };

  return (
    <>
      {/*
       * The list of added names is shown as soon as the user types, even if no name was added yet. When the user
       * clicks a button, the field loses the focus, and the typed name is added to the list. If the list appeared only
       * then, it would push the button away from the pointer.
       */}
      {(value.length > 0 || text) && (
        <ul className={styles.users}>
          {value.map((user) => (
            <li key={user}>
              {telegramNameOf(user)}
              <IconButton
                size={28}
                label={`${t('common:delete')}: ${telegramNameOf(user)}`}
                onClick={() => onChange(value.filter((other) => other !== user))}
              >
                <CloseIcon size="14px" color="currentColor" />
              </IconButton>
            </li>
          ))}
        </ul>
      )}
      <AppInput
        id={id}
        placeholder={t('chat:write_ids')}
        data-test-id="assistant_users"
        value={text}
        onChange={({ target }) => setText(target.value)}
        onKeyDown={addWithKey}
        onBlur={add}
      />
    </>
  );
}
