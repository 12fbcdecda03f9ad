import { useEffect, useState } from 'react';

const TIME_TO_SEE_PRICE_MS = 500;

/**
 * False until a price has stood there for a moment and no finger has gone on pressing: an impatient one still means what
 * was in its place before, and nobody pays what he hasn't seen.
 */
export function useWasPriceSeen(isPriceLoading: boolean): boolean {
  const [wasSeen, setWasSeen] = useState(false);

  useEffect(() => {
    if (isPriceLoading) return;
    let timer = 0;
    const wait = () => {
      window.clearTimeout(timer);
      timer = window.setTimeout(() => setWasSeen(true), TIME_TO_SEE_PRICE_MS);
    };
    wait();
    window.addEventListener('pointerdown', wait, true);
    return () => {
      window.clearTimeout(timer);
      window.removeEventListener('pointerdown', wait, true);
      setWasSeen(false);
    };
  }, [isPriceLoading]);

  return wasSeen;
}
