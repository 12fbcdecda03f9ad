// Carries out the task in a link to the chat page, for example to edit a picture. The task is removed from the address
// before it starts, so that neither a reload nor the "back" button repeats it, because some tasks cost money. Anybody
// can write such a link, so only links from our own pages can spend the user's requests without a confirmation.
import { useEffect } from 'react';
import { useLocation } from 'react-router';
import { CHAT_ID_PARAM } from '~/foundation/config/queryKeys';
import { safeImageSource } from '~/foundation/format/safeHref';
import { currentSearch, setQueryParams } from '~/foundation/shell/address/address';
import { offerRetryOrToast } from '~/foundation/ui/lateParts/missingParts';
import type { LinkTask, LinkTaskHandlers } from './carryOutTask';

/**
 * The history state with which our own pages open links that may spend the user's requests, for example on a variation
 * of a picture. Links without this state, such as those of other sites, need the user's confirmation. The value changes
 * with each reload, because the browser's history may still contain a link that has already spent requests.
 */
export const TRUSTED_TASK_STATE = `own task ${performance.timeOrigin}`;

/**
 * The keys of the history entries whose tasks have started, so that no task starts twice. If a dialog is open, the page
 * has several entries with the same key, and a task is removed only from the current one.
 */
const taken = new Set<string>();

const CLEARED_TASK_PARAMS = { url: null, button_type: null, button_id: null, image_url: null, prompt: null };

/** Reads the task from the address, and removes it there. */
function takeLinkTask(isTrusted: boolean): LinkTask | undefined {
  const query = new URLSearchParams(currentSearch());
  if (!Object.keys(CLEARED_TASK_PARAMS).some((key) => query.has(key))) return undefined;
  setQueryParams(CLEARED_TASK_PARAMS);
  return {
    isTrusted,
    chatId: Number(query.get(CHAT_ID_PARAM)),
    url: safeImageSource(query.get('url')),
    imageUrl: safeImageSource(query.get('image_url')),
    buttonType: query.get('button_type') ?? undefined,
    buttonId: query.get('button_id') ?? undefined,
    prompt: query.get('prompt') ?? undefined,
  };
}

/** Carries out a task. The code for tasks loads only now, because few links contain one. */
function startLinkTask(task: LinkTask, host: LinkTaskHandlers): void {
  import('./carryOutTask')
    .then(({ carryOutLinkTask }) => carryOutLinkTask(task, host, (next) => startLinkTask(next, host)))
    .catch((failure) => offerRetryOrToast(failure, () => startLinkTask(task, host)));
}

/** Carries out what a link asks the chat page to do with a picture, for example to show, edit or animate it. */
export function useLinkTasks({ onShow, onAsk }: LinkTaskHandlers): void {
  const location = useLocation();
  useEffect(() => {
    const task = takeLinkTask(location.state === TRUSTED_TASK_STATE);
    if (!task || taken.has(location.key)) return;
    taken.add(location.key);
    startLinkTask(task, { onShow, onAsk });
  }, [location, onShow, onAsk]);
}
