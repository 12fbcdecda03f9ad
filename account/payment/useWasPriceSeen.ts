import { useEffect, useState } from 'react';

const TIME_TO_SEE_PRICE_MS = 500;

/**
 * Returns true once the price has been visible for half a second without a click. The payment buttons don't react
 * before that. Otherwise the second click of a double click, which began before the price appeared, could pay a price
 * that the user hasn't seen.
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
