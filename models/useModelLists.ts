import { useEffect } from 'react';
import { useNavigate } from 'react-router';
import { toHttpError } from '~/foundation/http/httpError';
import { findWayOut } from '~/foundation/shell/address/wayOut';
import { loadModels, useModelsRefresh } from './modelsStore';

/**
 * For a page that names models. The lists come in behind it: nobody waits for them, and without them the pickers say so.
 * Only a session that has ended leads away.
 */
export function useModelLists(): void {
  const navigate = useNavigate();
  useModelsRefresh();
  useEffect(() => {
    let isLeft = false;
    loadModels().catch(async (failure) => {
      if (toHttpError(failure).statusCode !== 401) return;
      const target = await findWayOut(failure);
      if (!isLeft) navigate(target, { replace: true });
    });
    return () => {
      isLeft = true;
    };
  }, [navigate]);
}
