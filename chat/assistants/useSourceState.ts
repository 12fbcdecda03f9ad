import { useEffect } from 'react';
import { useStore } from 'zustand';
import type { SourceList } from './sourceList';

/**
 * Returns whether the user has changed an assistant's sources, and whether any source is still being uploaded or read.
 * Also tells the source list when the editor closes, because the list shows no toasts after that.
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
