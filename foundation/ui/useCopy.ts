import { useEffect, useState } from 'react';
import { copyText } from './copyText';

const COPIED_MS = 1500;

/** For a button that copies a text, and says for a moment that it has. */
export function useCopy(readText: () => string): { isCopied: boolean; copy: () => Promise<void> } {
  const [isCopied, setIsCopied] = useState(false);

  useEffect(() => {
    if (!isCopied) return;
    const timer = setTimeout(() => setIsCopied(false), COPIED_MS);
    return () => clearTimeout(timer);
  }, [isCopied]);

  const copy = async () => setIsCopied(await copyText(readText()));

  return { isCopied, copy };
}
