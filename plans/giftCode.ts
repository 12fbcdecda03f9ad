// The code of a plan that was bought as a gift. It is paid for: it waits in storage until the buyer has taken it.
import { create } from 'zustand';
import { storageKeys } from '~/foundation/config/storageKeys';
import { nativeBridge } from '~/foundation/native/nativeBridge';

const GIFT_PROMO_CODE = storageKeys.GIFT_CODE;

/** Counts the codes that were bought on this page: the chat page may be open already. */
const purchases = create(() => ({ count: 0 }));

export const useGiftPurchases = (): number => purchases(({ count }) => count);

export async function keepGiftCode(code: string): Promise<void> {
  await nativeBridge().preferences.set(GIFT_PROMO_CODE, code);
  purchases.setState(({ count }) => ({ count: count + 1 }));
}

export const readGiftCode = (): Promise<string | null> => nativeBridge().preferences.get(GIFT_PROMO_CODE);

/** A code that was bought since stays. */
export async function dropGiftCode(code: string): Promise<void> {
  if ((await readGiftCode()) === code) await nativeBridge().preferences.remove(GIFT_PROMO_CODE);
}
