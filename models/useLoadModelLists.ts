import { useEffect } from 'react';
import { toHttpError } from '~/foundation/http/httpError';
import { useErrorRedirect } from '~/foundation/shell/address/errorRedirect';
import { loadModels, useModelsRefresh } from './modelsStore';

/**
 * For a page that names models. The lists come in behind it: nobody waits for them, and without them the pickers say so.
 * Only a session that has ended leads away.
 */
export function useLoadModelLists(): void {
  const leave = useErrorRedirect();
  useModelsRefresh();
  useEffect(() => {
    loadModels().catch((failure) => {
      if (toHttpError(failure).statusCode === 401) void leave(failure);
    });
  }, [leave]);
}
