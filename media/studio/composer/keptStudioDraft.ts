// What is chosen for the next request outlives the page together with its words and photos.
import { keepDraftWithOptions } from '~/chat/drafts/keepDrafts';
import { STUDIO_DRAFT_KEY } from '../studioStore';
import { draftOptionsStore } from './studioDraft';

type KeptOptions = Omit<ReturnType<typeof draftOptionsStore.getState>, 'isEditing'>;

function readOptions(): KeptOptions | undefined {
  const { isEditing: _, ...options } = draftOptionsStore.getState();
  return options.mode || options.shape ? options : undefined;
}

/** Unless something has been begun meanwhile. */
function restoreOptions(options: unknown): void {
  if (!draftOptionsStore.getState().mode) draftOptionsStore.setState(options as KeptOptions);
}

/** Resolves when what was left for the composer is back. */
export const keepStudioDraft = (): Promise<void> =>
  keepDraftWithOptions(STUDIO_DRAFT_KEY, {
    read: readOptions,
    restore: restoreOptions,
    subscribe: draftOptionsStore.subscribe,
  });
