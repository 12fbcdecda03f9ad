// The chosen picture in full, and the way to its neighbours: at the last one, to those that are still on the service.
import { type Dispatch, type SetStateAction, useState } from 'react';
import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';
import { downloadMedia, shareMedia } from '../mediaActions';
import type { GalleryItem } from '../types';
import { deletePicture } from './deletePicture';
import { animatePicture, attachPicture } from './galleryPhotos';
import { loadNextPage } from './picturePages';
import { pressPictureButton } from './pressButton';
import { studioStore } from './studioStore';

const MediaDetailDialog = lazyDialog(() => import('../viewer/MediaDetailDialog'));

interface StudioDetailProps {
  pictures: readonly GalleryItem[];
  shownId: number | null;
  onShow: Dispatch<SetStateAction<number | null>>;
}

export function StudioDetail({ pictures, shownId, onShow }: StudioDetailProps) {
  const hasMore = studioStore((state) => state.hasMore);
  const [isNextLoading, setIsNextLoading] = useState(false);
  const place = pictures.findIndex(({ id }) => id === shownId);
  const media = pictures[place];
  if (!media) return null;

  const close = () => onShow(null);
  const previous = pictures[place - 1];
  const next = pictures[place + 1];

  async function showNextPage() {
    setIsNextLoading(true);
    await loadNextPage();
    setIsNextLoading(false);
    const { pictures: all } = studioStore.getState();
    const following = all[all.findIndex(({ id }) => id === shownId) + 1];
    // Unless the user has gone on without it.
    if (following) onShow((current) => (current === shownId ? following.id : current));
  }

  const showNext = next ? () => onShow(next.id) : showNextPage;

  return (
    <MediaDetailDialog
      isOpen
      onClose={close}
      media={media}
      onPrev={previous && (() => onShow(previous.id))}
      onNext={next || (hasMore && !media.isSample) ? showNext : undefined}
      isNextLoading={isNextLoading}
      onDownload={downloadMedia}
      onCopyLink={shareMedia}
      onUseImage={attachPicture}
      onAnimate={(item) => {
        close();
        void animatePicture(item);
      }}
      onMidjourneyAction={(value) => void pressPictureButton(value, media)}
      onDelete={
        media.isSample
          ? undefined
          : () => {
              close();
              deletePicture(media);
            }
      }
    />
  );
}
