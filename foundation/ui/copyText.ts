import { hasCoarsePointer } from '~/foundation/config/screenKeyboard';
import { translate } from '~/foundation/shell/language';
import { toasts } from './toasts/toasts';

/** Copies a text, and its HTML markup if given. Returns whether this has worked, and shows an error if not. */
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
  // On Android, only plain text is copied. Text fields there would paste the markup, but lose the line breaks of code
  // and the numbers of lists.
  if (!markup || !window.ClipboardItem || isOnAndroid()) return clipboard?.writeText(text);
  const blobOf = (type: string, content: string) => ({ [type]: new Blob([content], { type }) });
  return clipboard?.write([new ClipboardItem({ ...blobOf('text/plain', text), ...blobOf('text/html', markup) })]);
}

/** Tells whether the system is Android. In the user agents of large tablets, only "Linux" is left of its name. */
const isOnAndroid = () =>
  /android/i.test(navigator.userAgent) || (/linux/i.test(navigator.userAgent) && hasCoarsePointer());

/**
 * Copies a text by selecting it in a hidden text field. In frames of other sites and in old web views, the clipboard is
 * blocked, but selected text can be copied.
 */
function copyAsSelection(text: string): boolean {
  const focused = document.activeElement;
  const field = document.createElement('textarea');
  field.value = text;
  // Keeps phones from opening the keyboard.
  field.readOnly = true;
  field.style.cssText = 'position: fixed; top: 0; opacity: 0';
  document.body.append(field);
  field.select();
  const isCopied = document.execCommand('copy');
  field.remove();
  if (focused instanceof HTMLElement) focused.focus({ preventScroll: true });
  return isCopied;
}
