import { Input } from '@mantine/core';
import type { ReactNode } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { FormErrorText } from '~/foundation/ui/controls/FormErrorText';

/** One input of the kit with what is wrong with it below, given as a key; the wrapper ties the two together. */
export function ModalField({ message, children }: { message?: string; children: ReactNode }) {
  const { t } = useLanguage();
  return (
    <Input.Wrapper
      error={message && <FormErrorText error={{ message: t(message) }} />}
      errorProps={{ component: 'div' }}
    >
      {children}
    </Input.Wrapper>
  );
}
