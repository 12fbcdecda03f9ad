import { useEffect, useState } from 'react';
import { translate } from '~/foundation/shell/language';
import { announce } from './announcements';
import { copyText } from './copyText';

const COPIED_MS = 1500;

/** For a button that copies a text, and says for a moment that it has. Letters and documents take its markup, if any. */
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
