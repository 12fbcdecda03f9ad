import { Input } from '@mantine/core';
import type { ReactNode } from 'react';
import { FormErrorText } from '~/foundation/ui/controls/FormErrorText';
import styles from './AuthField.module.css';

interface PlainFieldProps {
  label?: string;
  /** The error message. */
  message?: string;
  /** One Mantine input. `Input.Wrapper` connects it with the label and the error message. */
  children: ReactNode;
}

/** Shows a label above an input, and an error message without an icon below it. */
export function PlainField({ label, message, children }: PlainFieldProps) {
  return (
    <Input.Wrapper
      classNames={{ label: styles.label }}
      label={label}
      error={message && <FormErrorText error={{ message }} />}
      errorProps={{ component: 'div' }}
    >
      {children}
    </Input.Wrapper>
  );
}
