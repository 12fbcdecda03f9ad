/*
 * Opens the image viewer on the photos of the studio's draft while isEditing is set in the draft's
 * options. Photos and text come from the same stores as in the composer, so a change made in the
 * viewer is a change to the draft itself.
 */
import { useLanguage } from '~/foundation/shell/language';
import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';
import { draftStore, writeDraft } from '~/messages/composer/composerDraft';
import { STUDIO_DRAFT_KEY } from '../studioStore';
import { editPhoto, mergePhotos } from './makePictures';
import { draftOptionsStore, removePhoto, swapPhotos, useDraftPhotos } from './studioDraft';

/**
 * The dynamic import keeps the viewer's code out of the studio's own bundle.
 */
const ImageViewerModal = lazyDialog(() => import('~/media/viewer/ImageViewerModal'));

const close = () => draftOptionsStore.setState({ isEditing: false });

/**
 * Shows the attached photos in full size, with buttons for the models that can change them. The text field shows the
 * composer's draft.
 */
export function PhotoEditor({ onAddPhoto }: { onAddPhoto: () => void }) {
  const { t } = useLanguage();
  const isEditing = draftOptionsStore((draft) => draft.isEditing);
  const photos = useDraftPhotos();
  const text = draftStore(({ texts }) => texts[STUDIO_DRAFT_KEY] ?? '');
  // Stands after the hooks, because React needs the same hooks in each render.
  if (!isEditing || photos.length === 0) return null;
  // A submit reaches editPhoto only with both a version and a mode. The comparison with undefined
  // lets version 0 through.
  return (
    <ImageViewerModal
      isOpen
      onClose={close}
      images={photos.map(({ url }) => url)}
      kind="image"
      placeholder={t('image:change_text')}
      text={text}
      onTextChange={(words) => writeDraft(STUDIO_DRAFT_KEY, words)}
      onSubmit={(words, version, mode) =>
        version !== undefined && mode !== undefined && editPhoto(words, version, mode)
      }
      onRemoveImage={removePhoto}
      onLoadFile={onAddPhoto}
      onSwapImages={swapPhotos}
      onImageChangeStyles={mergePhotos}
    />
  );
}
