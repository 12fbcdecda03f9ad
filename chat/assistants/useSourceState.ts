import { useEffect } from 'react';
import { useStore } from 'zustand';
import type { SourceList } from './sourceList';

/** Returns whether the sources have changed, and whether any is loading. Closes the list together with the editor. */
export function useSourceState({ store, setClosed }: SourceList) {
  useEffect(() => {
    setClosed(false);
    return () => setClosed(true);
  }, [setClosed]);

  const hasChanged = useStore(store, (state) => state.hasChanged);
  const isLoading = useStore(store, ({ sources }) => sources.some((source) => source.isLoading));
  return { hasChanged, isLoading };
}
