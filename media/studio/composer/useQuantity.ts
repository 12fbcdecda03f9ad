/*
 * Keeps the number of pictures per request under one storage key, which the hook reads and
 * `chooseQuantity` writes to.
 */
import { storageKeys } from '~/foundation/config/storageKeys';
import { announceStorageChange, useLocalStorageState } from '~/foundation/config/useLocalStorageState';

export const DEFAULT_GENERATION_QUANTITY = 1;

export const chooseQuantity = (quantity: number) => announceStorageChange(storageKeys.IMAGE_QUANTITY, quantity);

/** How many pictures one request makes. */
export function useQuantity(): [number, (quantity: number) => void] {
  // The default in the destructuring replaces only undefined, so a 0 would pass through.
  const [quantity = DEFAULT_GENERATION_QUANTITY] = useLocalStorageState(
    storageKeys.IMAGE_QUANTITY,
    DEFAULT_GENERATION_QUANTITY,
    true,
  );
  return [quantity, chooseQuantity];
}
