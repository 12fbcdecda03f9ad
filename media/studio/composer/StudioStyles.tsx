import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';
import { readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { STUDIO_DRAFT_KEY } from '../studioStore';
import { setGenerationMode } from './studioDraft';

const ImageStyleGallery = lazyDialog(() => import('~/media/styles/ImageStyleGallery'));

/** Adds the text of the chosen style to the end of the prompt in the studio's composer. */
function addStyle(prompt: string): void {
  const words = readDraft(STUDIO_DRAFT_KEY).trim();
  writeDraft(STUDIO_DRAFT_KEY, words ? `${words}, ${prompt}` : prompt);
  setGenerationMode('style');
}

/** Lets the user choose a style for the next picture. */
export function StudioStyles({ isOpen, onClose }: { isOpen: boolean; onClose: () => void }) {
  if (!isOpen) return null;
  return <ImageStyleGallery isOpen onClose={onClose} onClickStyle={addStyle} />;
}
