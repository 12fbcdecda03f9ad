import type { UseFormRegisterReturn } from 'react-hook-form';
import { isMobileUserAgent } from '~/foundation/config/platformInfo';
import { useAutoFocus } from '~/foundation/ui/screen';

/** A form field that takes the focus when its step opens, and again whenever `trigger` changes. */
export function useFocusedField(field: UseFormRegisterReturn, trigger: unknown = null) {
  const focused = useAutoFocus<HTMLInputElement>(trigger);
  const ref = (input: HTMLInputElement | null) => {
    field.ref(input);
    focused.current = input;
  };
  // In a dialog the kit sets the focus after us, by this mark.
  return { ...field, ref, 'data-autofocus': !isMobileUserAgent() || undefined };
}
