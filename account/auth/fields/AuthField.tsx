import { Input } from '@mantine/core';
import type { ReactNode } from 'react';
import styles from './AuthField.module.css';
import { FieldHint } from './FieldHint';

interface AuthFieldProps {
  label: string;
  /** What is wrong. It stands under the control in place of the hint, and is read out when it changes. */
  message?: string;
  hint?: string;
  isSuccess?: boolean;
  /** One input of the kit; the wrapper ties the label and the line under it to the input. */
  children: ReactNode;
}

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
