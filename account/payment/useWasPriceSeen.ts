import { useEffect, useState } from 'react';

const TIME_TO_SEE_PRICE_MS = 500;

/**
 * Returns false until the price has been visible for a moment without any press on the page. Otherwise a quick second
 * click, meant for what was shown before, could pay a price that the user hasn't seen.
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
