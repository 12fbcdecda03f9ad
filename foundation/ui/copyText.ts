import { translate } from '~/foundation/shell/language';
import { toasts } from './toasts/toasts';

/** Says so when it fails, and returns whether the text was copied. */
export async function copyText(text: string, markup?: string): Promise<boolean> {
  const isCopied = await write(text, markup)?.then(
    () => true,
    () => false,
  );
  if (isCopied || copyAsSelection(text)) return true;
  toasts.errorToast(translate('common:error'));
  return false;
}

function write(text: string, markup?: string): Promise<void> | undefined {
  const { clipboard } = navigator;
  // Android's text fields would take the markup, and lose the lines of its programs and the numbers of its lists.
  if (!markup || !window.ClipboardItem || /android/i.test(navigator.userAgent)) return clipboard?.writeText(text);
  const blobOf = (type: string, content: string) => ({ [type]: new Blob([content], { type }) });
  return clipboard?.write([new ClipboardItem({ ...blobOf('text/plain', text), ...blobOf('text/html', markup) })]);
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
