import type { UseFormRegisterReturn } from 'react-hook-form';
import { isMobileDevice } from '~/foundation/config/platformInfo';
import { useAutoFocus } from '~/foundation/ui/screen';

/**
 * Returns the props of a form field that gets the focus when it appears, and again whenever `trigger` changes. The
 * focus stays where it is on phones, in another site's frame, and while a dialog is loading.
 */
export function useFocusedField(field: UseFormRegisterReturn, trigger: unknown = null) {
  const focused = useAutoFocus<HTMLInputElement>(trigger);
  const ref = (input: HTMLInputElement | null) => {
    field.ref(input);
    focused.current = input;
  };
  // When a dialog opens, Mantine moves the focus after this hook has done so. This attribute makes Mantine choose the
  // same field.
  return { ...field, ref, 'data-autofocus': !isMobileDevice() || undefined };
}
