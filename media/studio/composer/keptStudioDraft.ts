// What is chosen for the next request outlives the page together with its words and photos.
import { keepExtra } from '~/chat/drafts/keepDrafts';
import { STUDIO_DRAFT_KEY } from '../studioStore';
import { draftOptions } from './studioDraft';

type KeptOptions = Omit<ReturnType<typeof draftOptions.getState>, 'isEditing'>;

function read(): KeptOptions | undefined {
  const { isEditing: _, ...options } = draftOptions.getState();
  return options.mode || options.shape ? options : undefined;
}

/** Unless something has been begun meanwhile. */
function giveBack(options: unknown): void {
  if (!draftOptions.getState().mode) draftOptions.setState(options as KeptOptions);
}

/** Resolves when what was left for the composer is back. */
export const keepStudioDraft = (): Promise<void> =>
  keepExtra(STUDIO_DRAFT_KEY, { read, giveBack, subscribe: draftOptions.subscribe });
