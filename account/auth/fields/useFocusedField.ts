import type { UseFormRegisterReturn } from 'react-hook-form';
import { isMobileUserAgent } from '~/foundation/config/platformInfo';
import { useAutoFocus } from '~/foundation/ui/screen';

/**
 * Moves the focus to a form field when the field appears, and again whenever `trigger` changes. The focus stays where
 * it is on phones, and in the other cases that `useAutoFocus` lists.
 */
export function useFocusedField(field: UseFormRegisterReturn, trigger: unknown = null) {
  const focused = useAutoFocus<HTMLInputElement>(trigger);
  const ref = (input: HTMLInputElement | null) => {
    field.ref(input);
    focused.current = input;
  };
  // When a dialog opens, Mantine moves the focus after this hook has done so. This attribute makes Mantine choose the
  // same field.
  return { ...field, ref, 'data-autofocus': !isMobileUserAgent() || undefined };
}
