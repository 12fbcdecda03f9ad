import type { ChangeEvent, ReactNode } from 'react';
import { takeChosenFiles } from '~/foundation/ui/chosenFiles';
import type { AttachmentKind } from './attachmentRules';
import { attachFiles, registerFileLoading } from './attachments';
import styles from './FileChooser.module.css';

/** Says which draft gets the chosen files, and what they are for. */
export interface AttachmentTarget {
  /** The key of the draft to which the files are attached. */
  draftKey: string;
  kind?: AttachmentKind;
}

interface FileChooserProps extends AttachmentTarget {
  label: string;
  className?: string;
  testId?: string;
  children: ReactNode;
}

/** A button that opens the device's file dialog. The caller decides how it looks. */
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
