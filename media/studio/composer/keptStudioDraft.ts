// Stores the options of the studio's next request together with its text and photos, so that a reload keeps them.
import { keepDraftWithOptions } from '~/chat/drafts/keepDrafts';
import { STUDIO_DRAFT_KEY } from '../studioStore';
import { draftOptionsStore } from './studioDraft';

/** Stored in local storage with the studio's draft, so the fields must keep their names. */
type KeptOptions = Omit<ReturnType<typeof draftOptionsStore.getState>, 'isEditing'>;

function readOptions(): KeptOptions | undefined {
  const { isEditing: _, ...options } = draftOptionsStore.getState();
  return options.mode || options.shape ? options : undefined;
}

/** Restores the stored options, unless the user has chosen a mode meanwhile. */
function restoreOptions(options: unknown): void {
  if (!draftOptionsStore.getState().mode) draftOptionsStore.setState(options as KeptOptions);
}

/** Restores the studio's draft, and stores it from now on. Resolves when the stored draft is back in the composer. */
export const keepStudioDraft = (): Promise<void> =>
  keepDraftWithOptions(STUDIO_DRAFT_KEY, {
    read: readOptions,
    restore: restoreOptions,
    subscribe: draftOptionsStore.subscribe,
  });
