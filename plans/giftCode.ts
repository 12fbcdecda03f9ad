// The codes of plans that were bought as gifts. They are paid for: each waits in storage until the buyer has copied it.
import { create } from 'zustand';
import { storageKeys } from '~/foundation/config/storageKeys';
import { nativeBridge } from '~/foundation/native/nativeBridge';
import { runExclusively } from '~/foundation/shell/browserTabs';

export interface GiftCode {
  code: string;
  /** At an earlier visit, without having been copied. */
  wasClosed: boolean;
}

const { GIFT_CODE, ARRIVED_GIFT_CODE } = storageKeys;
type Place = typeof GIFT_CODE | typeof ARRIVED_GIFT_CODE;

/** Stands behind a code that was closed. */
const CLOSED = '\tclosed';

const toGiftCode = (line: string): GiftCode => ({ code: line.replace(CLOSED, ''), wasClosed: line.endsWith(CLOSED) });

/** In lines: a single code stands as it always has. */
async function read(place: Place): Promise<string[]> {
  const kept = await nativeBridge().preferences.get(place);
  return kept ? kept.split('\n') : [];
}

async function write(place: Place, lines: readonly string[]): Promise<void> {
  const { preferences } = nativeBridge();
  if (lines.length > 0) await preferences.set(place, lines.join('\n'));
  else await preferences.remove(place);
}

/** What is read and written again takes nothing along that comes meanwhile. */
const change = (work: () => Promise<void>) => runExclusively(GIFT_CODE, work);

async function add(place: Place, codes: readonly string[]): Promise<void> {
  const lines = await read(place);
  const known = lines.map((line) => toGiftCode(line).code);
  await write(place, [...lines, ...codes.filter((code) => !known.includes(code))]);
}

/** What the chat is still to show at this visit; missing until it has looked. */
const waiting = create<{ codes?: readonly GiftCode[] }>(() => ({}));

export const useWaitingGiftCodes = () => waiting(({ codes }) => codes);

/** For the chat, where somebody is in: what has arrived before is his from now on. */
export async function loadGiftCodes(): Promise<void> {
  await change(async () => {
    const arrived = await read(ARRIVED_GIFT_CODE);
    if (arrived.length === 0) return;
    await add(GIFT_CODE, arrived);
    await write(ARRIVED_GIFT_CODE, []);
  });
  waiting.setState({ codes: (await read(GIFT_CODE)).map(toGiftCode) });
}

export const stopShowingGiftCodes = (): void => waiting.setState({ codes: undefined });

const showNew = async () => waiting.getState().codes && loadGiftCodes();

export async function keepGiftCode(code: string): Promise<void> {
  await change(() => add(GIFT_CODE, [code]));
  await showNew();
}

/** Nobody may be in yet, or another user than the buyer was the last one. */
export async function keepArrivedGiftCode(code: string): Promise<void> {
  await change(() => add(ARRIVED_GIFT_CODE, [code]));
  await showNew();
}

export const skipGiftCode = (): void => waiting.setState(({ codes }) => ({ codes: codes?.slice(1) }));

/** Rewrites each line; what becomes empty goes. */
const rewrite = (toLine: (line: string) => string) =>
  change(async () => write(GIFT_CODE, (await read(GIFT_CODE)).map(toLine).filter(Boolean)));

export const deleteGiftCode = (code: string): Promise<void> =>
  rewrite((line) => (toGiftCode(line).code === code ? '' : line));

/** Many close what opens by itself before they have read it: such a code comes once more. */
export const dismissGiftCode = ({ code, wasClosed }: GiftCode): Promise<void> =>
  wasClosed ? deleteGiftCode(code) : rewrite((line) => (line === code ? code + CLOSED : line));
