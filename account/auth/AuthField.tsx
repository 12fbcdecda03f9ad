import { type ReactNode, useId } from 'react';
import styles from './AuthField.module.css';

interface FieldControlProps {
  id: string;
  'aria-describedby': string;
  error: boolean;
}

interface AuthFieldProps {
  label: string;
  isInvalid?: boolean;
  /** The line under the control, read out with it and whenever it changes. */
  note?: ReactNode;
  children: (control: FieldControlProps) => ReactNode;
}

export function AuthField({ label, isInvalid = false, note, children }: AuthFieldProps) {
  const id = useId();
  const noteId = `${id}note`;
  return (
    <div className={styles.field}>
      <label className={styles.label} htmlFor={id}>
        {label}
      </label>
      {children({ id, 'aria-describedby': noteId, error: isInvalid })}
      <div id={noteId} aria-live="polite">
        {note}
      </div>
    </div>
  );
}
