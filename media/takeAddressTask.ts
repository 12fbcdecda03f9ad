// What a link asks the chat page to do with a picture. The address is cleared before anything starts: neither a reload
// nor the way back does it again, and some of it is paid for. Anybody can write such a link: only what one of our own
// pages asks for is done as it stands.
import { useEffect } from 'react';
import { useLocation } from 'react-router';
import { CHAT_ID_PARAM } from '~/foundation/config/queryKeys';
import { safeImageSource } from '~/foundation/format/safeHref';
import { currentSearch, setQueryParams } from '~/foundation/shell/address/address';
import { sayFailure } from '~/foundation/ui/lateParts/missingParts';
import type { AddressTask, Host } from './carryOutTask';

/**
 * Goes with the address in the browser's history, where no link of anybody else's can put it. A page that is loaded anew no
 * longer knows what was done: it asks.
 */
export const OWN_TASK = `own task ${performance.timeOrigin}`;

/** By their entries in the history: a dialog that was open on the way here may have left a copy with the task behind. */
const taken = new Set<string>();

const KEYS = { url: null, button_type: null, button_id: null, image_url: null, prompt: null };

/** Reads the task out of the address, once. */
function takeAddressTask(isOwn: boolean): AddressTask | undefined {
  const query = new URLSearchParams(currentSearch());
  if (!Object.keys(KEYS).some((key) => query.has(key))) return undefined;
  setQueryParams(KEYS);
  return {
    isOwn,
    chatId: Number(query.get(CHAT_ID_PARAM)),
    url: safeImageSource(query.get('url')),
    imageUrl: safeImageSource(query.get('image_url')),
    buttonType: query.get('button_type') ?? undefined,
    buttonId: query.get('button_id') ?? undefined,
    prompt: query.get('prompt') ?? undefined,
  };
}

/** Few links ask for anything: what does it comes then. */
function start(task: AddressTask, host: Host): void {
  import('./carryOutTask')
    .then(({ carryOut }) => carryOut(task, host, (next) => start(next, host)))
    .catch((failure) => sayFailure(failure, () => start(task, host)));
}

/** For the chat page. */
export function useAddressTasks({ onShow, onAsk }: Host): void {
  const location = useLocation();
  useEffect(() => {
    const task = takeAddressTask(location.state === OWN_TASK);
    if (!task || taken.has(location.key)) return;
    taken.add(location.key);
    start(task, { onShow, onAsk });
  }, [location, onShow, onAsk]);
}
