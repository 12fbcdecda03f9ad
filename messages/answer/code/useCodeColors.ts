import { type RefObject, useEffect, useState } from 'react';
import { runWhenNearViewport } from '../../runWhenNearViewport';
import { findCachedColors, highlightCode } from './codeColors';

/** The colours are shown step by step. Each step adds this number of chunks, with 60 lines each. */
const CHUNKS_AT_ONCE = 2;

/** Returns complete code as coloured HTML, chunk by chunk, once the code is near the visible part of the chat. */
export function useCodeColors(
  element: RefObject<Element | null>,
  code: string,
  lang: string,
  isFinished: boolean,
): string[] | undefined {
  const [found, setFound] = useState(() => ({
    code,
    lang,
    colors: isFinished ? findCachedColors(code, lang) : undefined,
  }));
  // The code may have grown since these colours were found.
  const colors = found.code === code && found.lang === lang ? found.colors : undefined;
  const [shownChunks, setShownChunks] = useState(colors?.length ?? 0);
  const isColored = colors !== undefined;

  useEffect(() => {
    if (!isFinished || isColored || lang === '' || !element.current) return;
    let isWanted = true;
    const stopWatching = runWhenNearViewport(element.current, () => {
      highlightCode(code, lang).then((colors) => isWanted && setFound({ code, lang, colors }));
    });
    return () => {
      isWanted = false;
      stopWatching();
    };
  }, [element, code, lang, isFinished, isColored]);

  useEffect(() => {
    if (!colors || shownChunks >= colors.length) return;
    const timer = setTimeout(() => setShownChunks(shownChunks + CHUNKS_AT_ONCE));
    return () => clearTimeout(timer);
  }, [colors, shownChunks]);

  return isFinished ? colors?.slice(0, shownChunks) : undefined;
}
