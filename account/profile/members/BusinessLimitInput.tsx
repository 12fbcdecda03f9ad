import { Loader } from '@mantine/core';
import { type ClipboardEvent, type KeyboardEvent, useState } from 'react';
import { HttpError } from '~/foundation/http/httpError';
import { useLanguage } from '~/foundation/shell/language';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { useBusinessLimit } from '../../profileApi';
import styles from './BusinessLimitInput.module.css';
import { parseRequestLimit, type RequestLimit } from './businessLimit';

const SUCCESS_MS = 2500;

interface BusinessLimitInputProps {
  userId: number;
  label: string;
  initialLimit: RequestLimit;
  /**
   * The number of requests that the owner's plan has left. If the owner types a higher number, it is lowered to this
   * one. An empty field still means no limit.
   */
  maxLimit: number | null | undefined;
  updateUserBusinessLimit: (userId: number, limit: RequestLimit) => void;
}

/**
 * The field for the number of requests that a member can use. Saves a changed number when the field loses the focus.
 */
export function BusinessLimitInput(props: BusinessLimitInputProps) {
  const { userId, label, initialLimit, maxLimit, updateUserBusinessLimit } = props;
  const { t } = useLanguage();
  const { mutate: saveLimit, isLoading } = useBusinessLimit();
  const [typed, setTyped] = useState<RequestLimit>();
  const limit = typed === undefined ? initialLimit : typed;

  const type = (text: string) => {
    const read = parseRequestLimit(text, maxLimit);
    if (read !== undefined) setTyped(read);
  };

  const onPaste = (event: ClipboardEvent) => {
    event.preventDefault();
    const text = event.clipboardData.getData('text').trim();
    if (text) type(text);
  };

  const onKeyDown = (event: KeyboardEvent<HTMLInputElement>) => {
    if (event.key !== 'Enter') return;
    event.preventDefault();
    event.currentTarget.blur();
  };

  async function save() {
    if (limit === initialLimit) return;
    const answer = await saveLimit({ userId, limitAnswersCount: limit });
    if (answer instanceof HttpError) {
      toastFailure(answer);
      return;
    }
    setTyped(undefined);
    updateUserBusinessLimit(userId, limit);
    toasts.successToast(t('admin:success_save'), SUCCESS_MS);
  }

  if (isLoading) return <Loader size="sm" className={styles.loader} />;
  return (
    <input
      className={styles.input}
      aria-label={label}
      inputMode="numeric"
      pattern="[0-9]*"
      autoComplete="off"
      maxLength={9}
      value={limit ?? ''}
      onFocus={({ target }) => target.select()}
      onChange={({ target }) => type(target.value)}
      onPaste={onPaste}
      onKeyDown={onKeyDown}
      onBlur={save}
    />
  );
}
