import { Input } from '@mantine/core';
import type { ReactNode } from 'react';
import styles from './AuthField.module.css';

interface AuthFieldProps {
  label: string;
  /** The line under the control, read out with it and whenever it changes. */
  note: ReactNode;
  /** One input of the kit; the wrapper ties label and note to it. */
  children: ReactNode;
}

export function AuthField({ label, note, children }: AuthFieldProps) {
  return (
    <Input.Wrapper
      classNames={{ root: styles.field, label: styles.label, description: styles.note }}
      label={label}
      description={note}
      descriptionProps={{ 'aria-live': 'polite' }}
      inputWrapperOrder={['label', 'input', 'description']}
    >
      {children}
    </Input.Wrapper>
  );
}
