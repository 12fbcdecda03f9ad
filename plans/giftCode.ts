// The codes of plans that were bought as gifts. They are paid for: each waits in storage until the buyer has taken it.
import { create } from 'zustand';
import { storageKeys } from '~/foundation/config/storageKeys';
import { nativeBridge } from '~/foundation/native/nativeBridge';

/** Counts the codes that came on this page: the chat page may be open already. */
const arrivals = create(() => ({ count: 0 }));

export const useGiftArrivals = (): number => arrivals(({ count }) => count);

export async function readGiftCodes(): Promise<string[]> {
  const kept = await nativeBridge().preferences.get(storageKeys.GIFT_CODE);
  return kept ? kept.split('\n') : [];
}

/** In lines: a single code stands as it always has. */
async function writeGiftCodes(codes: readonly string[]): Promise<void> {
  const { preferences } = nativeBridge();
  if (codes.length > 0) await preferences.set(storageKeys.GIFT_CODE, codes.join('\n'));
  else await preferences.remove(storageKeys.GIFT_CODE);
}

export async function keepGiftCode(code: string): Promise<void> {
  await writeGiftCodes([...new Set([...(await readGiftCodes()), code])]);
  arrivals.setState(({ count }) => ({ count: count + 1 }));
}

export const dropGiftCode = async (code: string): Promise<void> =>
  writeGiftCodes((await readGiftCodes()).filter((other) => other !== code));
