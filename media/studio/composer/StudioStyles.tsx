import { Suspense } from 'react';
import { lazyOverlay } from '~/foundation/ui/lateParts/lazyPart';
import { readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { STUDIO_DRAFT_KEY } from '../studioStore';
import { setMode } from './studioDraft';

const ImageStyleGallery = lazyOverlay(() =>
  import('~/media/styles/ImageStyleGallery').then((module) => ({ default: module.ImageStyleGallery })),
);

/** A style joins the words that are there. */
function addStyle(prompt: string): void {
  const words = readDraft(STUDIO_DRAFT_KEY).trim();
  writeDraft(STUDIO_DRAFT_KEY, words ? `${words}, ${prompt}` : prompt);
  setMode('style');
}

export function StudioStyles({ isOpen, onClose }: { isOpen: boolean; onClose: () => void }) {
  if (!isOpen) return null;
  return (
    <Suspense>
      <ImageStyleGallery isOpen onClose={onClose} onClickStyle={addStyle} />
    </Suspense>
  );
}
