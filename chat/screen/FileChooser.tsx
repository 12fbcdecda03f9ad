import type { ChangeEvent, ReactNode } from 'react';
import { attachFiles } from '../attachments';
import styles from './FileChooser.module.css';

interface FileChooserProps {
  label: string;
  className?: string;
  testId?: string;
  children: ReactNode;
}

/** Looks as its caller wants; a press opens the device's own choice of files. */
export function FileChooser({ label, className, testId, children }: FileChooserProps) {
  function attachChosen({ currentTarget }: ChangeEvent<HTMLInputElement>) {
    attachFiles(currentTarget.files ?? []);
    // The same file can then be chosen again.
    currentTarget.value = '';
  }

  return (
    <label className={`${styles.chooser} ${className ?? ''}`} title={label}>
      <input type="file" multiple aria-label={label} data-test-id={testId} onChange={attachChosen} />
      {children}
    </label>
  );
}
