import { useEffect } from 'react';
import { useStore } from 'zustand';
import type { SourceList } from './sourceList';

/** What the editor needs to know of its sources as a whole. The list lives as long as the editor. */
export function useSourceState({ store, setClosed }: SourceList) {
  useEffect(() => {
    setClosed(false);
    return () => setClosed(true);
  }, [setClosed]);

  const hasChanged = useStore(store, (state) => state.hasChanged);
  const isLoading = useStore(store, ({ sources }) => sources.some((source) => source.isLoading));
  return { hasChanged, isLoading };
}
