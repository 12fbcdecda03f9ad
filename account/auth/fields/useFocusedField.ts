import type { UseFormRegisterReturn } from 'react-hook-form';
import { isMobileUserAgent } from '~/foundation/config/platformInfo';
import { useAutoFocus } from '~/foundation/ui/screen';

/** Moves the focus to a form field when its step opens, and again whenever `trigger` changes. */
export function useFocusedField(field: UseFormRegisterReturn, trigger: unknown = null) {
  const focused = useAutoFocus<HTMLInputElement>(trigger);
  const ref = (input: HTMLInputElement | null) => {
    field.ref(input);
    focused.current = input;
  };
  // In a dialog, Mantine moves the focus later than we do. This attribute makes it choose the same field.
  return { ...field, ref, 'data-autofocus': !isMobileUserAgent() || undefined };
}
