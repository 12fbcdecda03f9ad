import { useEffect, useState } from 'react';

const REST_MS = 500;

/**
 * False until a price has stood there for a moment and no finger has gone on pressing: an impatient one still means what
 * was in its place before, and nobody pays what he hasn't seen.
 */
export function useSettledPrice(isPricing: boolean): boolean {
  const [isSettled, setIsSettled] = useState(false);

  useEffect(() => {
    if (isPricing) return;
    let timer = 0;
    const wait = () => {
      window.clearTimeout(timer);
      timer = window.setTimeout(() => setIsSettled(true), REST_MS);
    };
    wait();
    window.addEventListener('pointerdown', wait, true);
    return () => {
      window.clearTimeout(timer);
      window.removeEventListener('pointerdown', wait, true);
      setIsSettled(false);
    };
  }, [isPricing]);

  return isSettled;
}
