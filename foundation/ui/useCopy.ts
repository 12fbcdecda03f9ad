import { useEffect, useState } from 'react';
import { translate } from '~/foundation/shell/language';
import { announce } from './announcements';
import { copyText } from './copyText';

const COPIED_MS = 1500;

/**
 * Returns what a copy button needs: a function that copies a text, and `isCopied`, which is true for a moment
 * afterwards. If `readMarkup` returns HTML, this is copied, too. E-mails and text documents use the HTML when the user
 * pastes.
 */
export function useCopy(
  readText: () => string,
  readMarkup?: () => string | undefined,
): { isCopied: boolean; copy: () => Promise<void> } {
  const [isCopied, setIsCopied] = useState(false);

  useEffect(() => {
    if (!isCopied) return;
    const timer = setTimeout(() => setIsCopied(false), COPIED_MS);
    return () => clearTimeout(timer);
  }, [isCopied]);

  const copy = async () => {
    const hasWorked = await copyText(readText(), readMarkup?.());
    setIsCopied(hasWorked);
    if (hasWorked) announce(translate('common:copy_success'));
  };

  return { isCopied, copy };
}
