import { Input } from '@mantine/core';
import type { ReactNode } from 'react';
import { FormErrorText } from '~/foundation/ui/controls/FormErrorText';

/** One input of the kit with what is wrong with it below; the wrapper ties the two together. */
export function ModalField({ message, children }: { message?: string; children: ReactNode }) {
  return (
    <Input.Wrapper error={message && <FormErrorText error={{ message }} />} errorProps={{ component: 'div' }}>
      {children}
    </Input.Wrapper>
  );
}
