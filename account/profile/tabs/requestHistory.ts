// Loads the history of the user's requests to AI models. If the user chooses another period while the list is loading,
// the response for the earlier period is ignored.
import { useCallback, useEffect, useRef, useState } from 'react';
import { HttpError, toHttpError } from '~/foundation/http/httpError';
import { useBackOnline } from '~/foundation/ui/lateParts/missingParts';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { getRequestHistory, type RequestHistoryPage, useRequestHistory } from '../../profileApi';

/** How many days the history covers. */
export type HistoryPeriod = 1 | 7 | 14 | 30 | 60 | 90;

/** The period that the service uses if a request names none. */
const DEFAULT_PERIOD: HistoryPeriod = 7;
const PAGE_SIZE = 200;

interface LoadedHistory extends RequestHistoryPage {
  period: HistoryPeriod;
}

/** Returns the history for the selected period, and functions that load another period or more rows. */
export function useShownHistory() {
  const { mutate: query } = useRequestHistory();
  const [held, setHeld] = useState<LoadedHistory>();
  /** The period whose history is loading. Undefined if nothing is loading. */
  const [loadingPeriod, setLoadingPeriod] = useState<HistoryPeriod>();
  const lastRequest = useRef(0);

  const showWhenLoaded = useCallback(
    async (
      period: HistoryPeriod,
      asked: Promise<RequestHistoryPage | HttpError>,
      earlier: LoadedHistory['data'] = [],
    ) => {
      const request = ++lastRequest.current;
      setLoadingPeriod(period);
      const answer = await asked;
      if (request !== lastRequest.current) return;
      setLoadingPeriod(undefined);
      if (answer instanceof HttpError) toastFailure(answer, 'common:unknown_error_repeat');
      else setHeld({ period, hasMore: answer.hasMore, data: [...earlier, ...answer.data] });
    },
    [],
  );

  const loadFirst = useCallback(
    () => showWhenLoaded(DEFAULT_PERIOD, getRequestHistory().catch(toHttpError)),
    [showWhenLoaded],
  );

  const isEmpty = !held;
  useEffect(() => {
    if (isEmpty) loadFirst();
  }, [isEmpty, loadFirst]);
  const hasFailed = isEmpty && loadingPeriod === undefined;
  useBackOnline(loadFirst, hasFailed);

  return {
    rows: held?.data ?? [],
    hasMore: held?.hasMore ?? false,
    /** The selected period: the one that is loading, or else the period of the shown rows. */
    period: loadingPeriod ?? held?.period ?? DEFAULT_PERIOD,
    isLoading: loadingPeriod !== undefined,
    /** True if no history was loaded and none is loading. */
    hasFailed,
    loadFirst,
    choosePeriod: (period: HistoryPeriod) => showWhenLoaded(period, query({ period, limit: PAGE_SIZE })),
    loadMore: () =>
      held && showWhenLoaded(held.period, query({ period: held.period, offset: held.data.length }), held.data),
  };
}
