import { useEffect } from 'react';
import { toHttpError } from '~/foundation/http/httpError';
import { useErrorRedirect } from '~/foundation/shell/address/errorRedirect';
import { loadModels, useModelsRefresh } from './modelsStore';

/**
 * Loads the model lists for a page that shows models. The page doesn't wait for them, and the pickers report if they
 * are missing. Only if the session has ended, the user is sent to the sign-in page.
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
