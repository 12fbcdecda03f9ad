import { useEffect } from 'react';
import { useStore } from 'zustand';
import type { SourceList } from './sourceList';

/**
 * Returns whether the user has changed an assistant's documents and web pages, and whether any of them is still being
 * uploaded or read. A typed web address that isn't in the list yet counts as a change.
 */
export function useSourceState({ store, setClosed }: SourceList) {
  // The source list shows no toasts after the editor has closed.
  useEffect(() => {
    setClosed(false);
    return () => setClosed(true);
  }, [setClosed]);

  const hasChanged = useStore(store, (state) => state.hasChanged || state.typedPage.trim() !== '');
  const isLoading = useStore(store, ({ sources }) => sources.some((source) => source.isLoading));
  return { hasChanged, isLoading };
}
