/*
 * Lets the user pick from the style gallery while isOpen is true and adds the clicked style to the
 * text of the studio's draft, which then switches to the 'style' mode.
 */
import { Suspense } from 'react';
import { lazyOverlay } from '~/foundation/ui/lazyPart';
import { readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { setMode } from './studioDraft';
import { STUDIO_DRAFT_KEY } from './studioStore';

const ImageStyleGallery = lazyOverlay(() =>
  import('../styles/ImageStyleGallery').then((module) => ({ default: module.ImageStyleGallery })),
);

/** A style joins the words that are there. */
function addStyle(prompt: string): void {
  const words = readDraft(STUDIO_DRAFT_KEY).trim();
  // With "a cat" in the draft, "oil painting" makes "a cat, oil painting". A blank draft gets the
  // style alone, without a leading comma.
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
