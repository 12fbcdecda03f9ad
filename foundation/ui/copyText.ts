import { translate } from '~/foundation/shell/language';
import { toasts } from './toasts/toasts';

/** Says so when it fails, and returns whether the text was copied. */
export async function copyText(text: string): Promise<boolean> {
  const isCopied = await navigator.clipboard?.writeText(text).then(
    () => true,
    () => false,
  );
  if (isCopied || copyAsSelection(text)) return true;
  toasts.errorToast(translate('common:error'));
  return false;
}

/** Frames of other sites and old web views keep the clipboard to themselves, but copy what is selected. */
function copyAsSelection(text: string): boolean {
  const focused = document.activeElement;
  const field = document.createElement('textarea');
  field.value = text;
  // No phone shows its keyboard for it.
  field.readOnly = true;
  field.style.cssText = 'position: fixed; top: 0; opacity: 0';
  document.body.append(field);
  field.select();
  const isCopied = document.execCommand('copy');
  field.remove();
  if (focused instanceof HTMLElement) focused.focus({ preventScroll: true });
  return isCopied;
}
