import { Input } from '@mantine/core';
import type { ReactNode } from 'react';
import { FormErrorText } from '~/foundation/ui/controls/FormErrorText';

/** Shows an error message below a Mantine input (`children`). `Input.Wrapper` connects the two for screen readers. */
export function ModalField({ message, children }: { message?: string; children: ReactNode }) {
  return (
    <Input.Wrapper error={message && <FormErrorText error={{ message }} />} errorProps={{ component: 'div' }}>
      {children}
    </Input.Wrapper>
  );
}
