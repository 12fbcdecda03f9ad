// The code of a plan that was bought as a gift. It waits in storage until the chat page has shown it to the buyer.
import { create } from 'zustand';
import { storageKeys } from '~/foundation/config/storageKeys';
import { nativeBridge } from '~/foundation/native/nativeBridge';

const GIFT_PROMO_CODE = storageKeys.GIFT_CODE;

/** Counts the codes that were bought on this page: the chat page may be open already. */
const purchases = create(() => ({ count: 0 }));

export const useGiftPurchases = (): number => purchases(({ count }) => count);

/** Not every private window lets the page store something, and the code is paid for. */
let latest: string | null = null;

export async function keepGiftCode(code: string): Promise<void> {
  latest = code;
  await nativeBridge().preferences.set(GIFT_PROMO_CODE, code);
  purchases.setState(({ count }) => ({ count: count + 1 }));
}

export async function takeGiftCode(): Promise<string | null> {
  const { preferences } = nativeBridge();
  const code = (await preferences.get(GIFT_PROMO_CODE)) ?? latest;
  latest = null;
  if (code) await preferences.remove(GIFT_PROMO_CODE);
  return code;
}
