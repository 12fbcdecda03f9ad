// What an address asks the chat page to do with a picture. Few do: the code for it loads only then.
import { useCallback, useLayoutEffect, useState } from 'react';
import { useLocation } from 'react-router';
import { currentSearch, setQueryParams } from '~/foundation/shell/address/address';

const KEYS = { url: null, button_type: null, button_id: null, image_url: null, prompt: null };

/** The address as it was, and what the browser's history kept with it. */
export interface GivenTask {
  query: URLSearchParams;
  state: unknown;
}

/** Takes the task out of the address at once: while its code is on the way, another chat may be opened, and left again. */
export function useGivenTask() {
  const location = useLocation();
  const [task, setTask] = useState<GivenTask>();
  useLayoutEffect(() => {
    const query = new URLSearchParams(currentSearch());
    if (!Object.keys(KEYS).some((key) => query.has(key))) return;
    setQueryParams(KEYS);
    // A chat that is opened at the same moment may take it along, but not what the history kept.
    setTask((waiting) => waiting ?? { query, state: location.state });
  }, [location]);
  const onClose = useCallback(() => setTask(undefined), []);
  return { isOpen: task !== undefined, task, onClose };
}
