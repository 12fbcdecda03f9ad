import { type RefObject, useEffect, useState } from 'react';
import { colorCode, knownColors } from './codeColors';

/** Chunks of 60 lines that get their colours in one go. */
const CHUNKS_AT_ONCE = 2;
/** Code is coloured a little before it is scrolled into view. */
const NEAR_SCREEN = '800px 0px';

/** The colours of finished code, chunk by chunk, once it comes near the screen. */
export function useCodeColors(
  element: RefObject<Element | null>,
  code: string,
  lang: string,
  isFinished: boolean,
): string[] | undefined {
  const [colors, setColors] = useState(() => (isFinished ? knownColors(code, lang) : undefined));
  const [shownChunks, setShownChunks] = useState(colors?.length ?? 0);
  const isColored = colors !== undefined;

  useEffect(() => {
    if (!isFinished || isColored || lang === '' || !element.current) return;
    let isWanted = true;
    const stopWatching = onceNear(element.current, () => {
      colorCode(code, lang).then((found) => isWanted && setColors(found));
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

/** One observer for all: each has its price in every frame. */
let observer: IntersectionObserver | undefined;
const actions = new Map<Element, () => void>();

function onceNear(element: Element, act: () => void): () => void {
  if (typeof IntersectionObserver === 'undefined') {
    act();
    return () => {};
  }
  observer ??= new IntersectionObserver(actOnArrivals, { rootMargin: NEAR_SCREEN });
  actions.set(element, act);
  observer.observe(element);
  return () => forget(element);
}

function actOnArrivals(entries: IntersectionObserverEntry[]): void {
  for (const { isIntersecting, target } of entries) {
    if (!isIntersecting) continue;
    const act = actions.get(target);
    forget(target);
    act?.();
  }
}

function forget(element: Element): void {
  observer?.unobserve(element);
  actions.delete(element);
}
