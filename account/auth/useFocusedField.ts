import { useMergedRef } from '@mantine/hooks';
import type { UseFormRegisterReturn } from 'react-hook-form';
import { useAutoFocus } from '~/foundation/ui/screen';

/** A form field that takes the focus when its step opens, and again whenever `trigger` changes. */
export function useFocusedField(field: UseFormRegisterReturn, trigger?: unknown) {
  const ref = useMergedRef(field.ref, useAutoFocus<HTMLInputElement>(trigger));
  return { ...field, ref };
}
