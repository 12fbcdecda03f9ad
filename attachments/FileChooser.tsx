import type { ChangeEvent, ReactNode } from 'react';
import { takeChosenFiles } from '~/foundation/ui/chosenFiles';
import type { AttachmentKind } from './attachmentRules';
import { attachFiles, registerFileLoading } from './attachments';
import styles from './FileChooser.module.css';

export interface AttachmentTarget {
  /** The key of the text that the files go with. */
  draftKey: string;
  kind?: AttachmentKind;
}

interface FileChooserProps extends AttachmentTarget {
  label: string;
  className?: string;
  testId?: string;
  children: ReactNode;
}

/** Looks as its caller wants; a press opens the device's own choice of files. */
export function FileChooser({ draftKey, kind, label, className, testId, children }: FileChooserProps) {
  async function attachChosen({ currentTarget }: ChangeEvent<HTMLInputElement>) {
    const files = await registerFileLoading(draftKey, takeChosenFiles(currentTarget));
    await attachFiles(draftKey, files, kind);
  }

  return (
    <label className={`${styles.chooser} ${className ?? ''}`} title={label}>
      <input type="file" multiple aria-label={label} data-test-id={testId} onChange={attachChosen} />
      {children}
    </label>
  );
}
