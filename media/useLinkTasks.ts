// What a link asks the chat page to do with a picture. The address is cleared before anything starts: neither a reload
// nor the way back does it again, and some of it is paid for. Anybody can write such a link: only what one of our own
// pages asks for is done as it stands.
import { useEffect } from 'react';
import { useLocation } from 'react-router';
import { CHAT_ID_PARAM } from '~/foundation/config/queryKeys';
import { safeImageSource } from '~/foundation/format/safeHref';
import { currentSearch, setQueryParams } from '~/foundation/shell/address/address';
import { offerRetryOrToast } from '~/foundation/ui/lateParts/missingParts';
import type { LinkTask, LinkTaskHandlers } from './carryOutTask';

/**
 * Goes with the address in the browser's history, where no link of anybody else's can put it. A page that is loaded anew no
 * longer knows what was done: it asks.
 */
export const TRUSTED_TASK_STATE = `own task ${performance.timeOrigin}`;

/** By their entries in the history: a dialog that was open on the way here may have left a copy with the task behind. */
const taken = new Set<string>();

const CLEARED_TASK_PARAMS = { url: null, button_type: null, button_id: null, image_url: null, prompt: null };

/** Reads the task out of the address, once. */
function takeLinkTask(isTrusted: boolean): LinkTask | undefined {
  const query = new URLSearchParams(currentSearch());
  if (!Object.keys(CLEARED_TASK_PARAMS).some((key) => query.has(key))) return undefined;
  setQueryParams(CLEARED_TASK_PARAMS);
  return {
    isTrusted: isTrusted,
    chatId: Number(query.get(CHAT_ID_PARAM)),
    url: safeImageSource(query.get('url')),
    imageUrl: safeImageSource(query.get('image_url')),
    buttonType: query.get('button_type') ?? undefined,
    buttonId: query.get('button_id') ?? undefined,
    prompt: query.get('prompt') ?? undefined,
  };
}

/** Few links ask for anything: what does it comes then. */
function startLinkTask(task: LinkTask, host: LinkTaskHandlers): void {
  import('./carryOutTask')
    .then(({ carryOutLinkTask }) => carryOutLinkTask(task, host, (next) => startLinkTask(next, host)))
    .catch((failure) => offerRetryOrToast(failure, () => startLinkTask(task, host)));
}

/** For the chat page. */
export function useLinkTasks({ onShow, onAsk }: LinkTaskHandlers): void {
  const location = useLocation();
  useEffect(() => {
    const task = takeLinkTask(location.state === TRUSTED_TASK_STATE);
    if (!task || taken.has(location.key)) return;
    taken.add(location.key);
    startLinkTask(task, { onShow, onAsk });
  }, [location, onShow, onAsk]);
}
