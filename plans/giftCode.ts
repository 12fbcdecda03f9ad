// Stores the codes of plans that were bought as gifts. The buyer has paid for them, so each code stays stored until the
// buyer has copied it, or has closed its dialog twice with the cross.
import { create } from 'zustand';
import { storageKeys } from '~/foundation/config/storageKeys';
import { nativeBridge } from '~/foundation/native/nativeBridge';
import { runExclusively } from '~/foundation/shell/browserTabs';

/** The code of a plan that the user has bought as a gift. */
export interface GiftCode {
  code: string;
  /** True if the buyer has closed the code's dialog with the cross before, without copying the code. */
  wasClosed: boolean;
}

const { GIFT_CODE, ARRIVED_GIFT_CODE } = storageKeys;
type Place = typeof GIFT_CODE | typeof ARRIVED_GIFT_CODE;

/**
 * This text is added to a stored code when its dialog is closed with the cross for the first time. Browsers already
 * store such codes, so the text must never change.
 */
const CLOSED = '\tclosed';

const toGiftCode = (line: string): GiftCode => ({ code: line.replace(CLOSED, ''), wasClosed: line.endsWith(CLOSED) });

/** Reads the stored codes, one per line. Older releases stored a single code, which is read in the same way. */
async function read(place: Place): Promise<string[]> {
  const kept = await nativeBridge().preferences.get(place);
  return kept ? kept.split('\n') : [];
}

async function write(place: Place, lines: readonly string[]): Promise<void> {
  const { preferences } = nativeBridge();
  if (lines.length > 0) await preferences.set(place, lines.join('\n'));
  else await preferences.remove(place);
}

/**
 * Changes the stored codes in one browser tab at a time. Otherwise a code that another browser tab adds could be lost.
 */
const change = (work: () => Promise<void>) => runExclusively(GIFT_CODE, work);

async function add(place: Place, codes: readonly string[]): Promise<void> {
  const lines = await read(place);
  const known = lines.map((line) => toGiftCode(line).code);
  await write(place, [...lines, ...codes.filter((code) => !known.includes(code))]);
}

/** The codes that the chat page still has to show. Missing until they are loaded. */
const waiting = create<{ codes?: readonly GiftCode[] }>(() => ({}));

/** Returns the codes that the chat page still has to show, or undefined until they are loaded. */
export const useWaitingGiftCodes = () => waiting(({ codes }) => codes);

/** Loads the codes for the chat page. Codes that arrived while nobody was signed in belong to this user from now on. */
export async function loadGiftCodes(): Promise<void> {
  await change(async () => {
    const arrived = await read(ARRIVED_GIFT_CODE);
    if (arrived.length === 0) return;
    await add(GIFT_CODE, arrived);
    await write(ARRIVED_GIFT_CODE, []);
  });
  waiting.setState({ codes: (await read(GIFT_CODE)).map(toGiftCode) });
}

/** Removes the loaded codes from the chat page. Doesn't change the stored codes. */
export const stopShowingGiftCodes = (): void => waiting.setState({ codes: undefined });

const showNew = async () => waiting.getState().codes && loadGiftCodes();

/** Stores the code of a gift that the user has just bought. */
export async function keepGiftCode(code: string): Promise<void> {
  await change(() => add(GIFT_CODE, [code]));
  await showNew();
}

/**
 * Stores a code that the payment page has sent in the address. It is stored separately until a user opens the chat
 * page, because it isn't known yet which user will sign in.
 */
export async function keepArrivedGiftCode(code: string): Promise<void> {
  await change(() => add(ARRIVED_GIFT_CODE, [code]));
  await showNew();
}

/** Shows the next gift code on the chat page. Deletes nothing, so a code that wasn't copied is shown again later. */
export const skipGiftCode = (): void => waiting.setState(({ codes }) => ({ codes: codes?.slice(1) }));

/** Replaces each stored line, and removes lines that become empty. */
const rewrite = (toLine: (line: string) => string) =>
  change(async () => write(GIFT_CODE, (await read(GIFT_CODE)).map(toLine).filter(Boolean)));

/** Deletes a code from the storage. */
export const deleteGiftCode = (code: string): Promise<void> =>
  rewrite((line) => (toGiftCode(line).code === code ? '' : line));

/**
 * Deletes a code when the user closes its dialog with the cross for the second time. The first time, the code stays and
 * the dialog opens again with the chat page, because many users close such a dialog before they have read it.
 */
export const dismissGiftCode = ({ code, wasClosed }: GiftCode): Promise<void> =>
  wasClosed ? deleteGiftCode(code) : rewrite((line) => (line === code ? code + CLOSED : line));
