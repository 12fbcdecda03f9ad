import { Input } from '@mantine/core';
import type { ReactNode } from 'react';
import styles from './AuthField.module.css';
import { FieldHint } from './FieldHint';

interface AuthFieldProps {
  label?: string;
  /** The error message. It replaces the hint below the input, and screen readers announce it. */
  message?: string;
  hint?: string;
  isSuccess?: boolean;
  /** One Mantine input. `Input.Wrapper` connects it with the label and the hint. */
  children: ReactNode;
}

/** Shows a label above an input, and an error, a success message or a hint below it. */
export function AuthField({ label, message, hint, isSuccess, children }: AuthFieldProps) {
  return (
    <Input.Wrapper
      classNames={{ root: styles.field, label: styles.label, description: styles.note }}
      label={label}
      description={<FieldHint message={message} isSuccess={isSuccess} text={hint} />}
      descriptionProps={{ 'aria-live': 'polite' }}
      inputWrapperOrder={['label', 'input', 'description']}
    >
      {children}
    </Input.Wrapper>
  );
}
