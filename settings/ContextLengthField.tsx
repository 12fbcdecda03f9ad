import { type KeyboardEvent, useState } from 'react';
import { toAsciiDigits } from '~/foundation/format/asciiDigits';
import { useLanguage } from '~/foundation/shell/language';
import { userStore } from '~/foundation/shell/user';
import styles from './GeneralSettings.module.css';
import { SettingRow } from './SettingRow';
import { saveSettingAndToast, useSetting } from './userSettings';

const MAX_DIGITS = 9;

// Not `maxLength`, because the browser would cut a pasted number such as "2 000 000" before its blanks are removed.
const digitsOf = (text: string) => toAsciiDigits(text).replace(/\D/g, '').replace(/^0+/, '').slice(0, MAX_DIGITS);

/** Lets the user limit how much of a chat the model receives. Shows the plan's limit until the user sets one. */
export function ContextLengthField() {
  const { t } = useLanguage();
  const planLimit = userStore(({ user }) => user?.maxMessageContextLengthBySubscription);
  const own = useSetting('maxContextLength');
  /** The text that the user is typing. Undefined at all other times. */
  const [typed, setTyped] = useState<string>();
  const limit = String(own ?? planLimit ?? '');
  const title = t('common:set_max_context_length');

  function save() {
    if (typed && typed !== limit) saveSettingAndToast('maxContextLength', Number(typed));
    setTyped(undefined);
  }

  function onKeyDown(event: KeyboardEvent) {
    if (event.key === 'Enter' && !event.shiftKey) save();
  }

  return (
    <SettingRow
      title={title}
      help={t('common:context_memory_chars', {
        value: '6000',
        count: '1',
        number: (2_000_000).toLocaleString('ru-RU'),
      })}
    >
      <label className={styles.length}>
        {title}
        <input
          inputMode="numeric"
          autoComplete="off"
          data-test-id="settings_page_set_max_context_length"
          value={typed ?? limit}
          onChange={({ currentTarget }) => setTyped(digitsOf(currentTarget.value))}
          onKeyDown={onKeyDown}
          onBlur={save}
        />
      </label>
    </SettingRow>
  );
}
