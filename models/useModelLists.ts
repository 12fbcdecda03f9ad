import { useEffect } from 'react';
import { useNavigate } from 'react-router';
import { findWayOut } from '~/foundation/shell/address/wayOut';
import { loadModels, useModelsRefresh } from './modelsStore';

/** For a page that names models. The lists come in behind it: nobody waits for them. */
export function useModelLists(): void {
  const navigate = useNavigate();
  useModelsRefresh();
  useEffect(() => {
    let isLeft = false;
    loadModels().catch(async (failure) => {
      const target = await findWayOut(failure);
      if (!isLeft) navigate(target, { replace: true });
    });
    return () => {
      isLeft = true;
    };
  }, [navigate]);
}
