import { useEffect } from 'react';
import { useStore } from 'zustand';
import type { SourceList } from './sourceList';

/**
 * Returns whether the user has changed the sources, and whether any of them is still being uploaded or read. Tells the
 * list when the editor closes.
 */
export function useSourceState({ store, setClosed }: SourceList) {
  useEffect(() => {
    setClosed(false);
    return () => setClosed(true);
  }, [setClosed]);

  const hasChanged = useStore(store, (state) => state.hasChanged);
  const isLoading = useStore(store, ({ sources }) => sources.some((source) => source.isLoading));
  return { hasChanged, isLoading };
}
