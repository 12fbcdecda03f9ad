// Shows the chosen picture in full size, with everything that the user can do with it.
import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';
import type { LightboxSteps } from '~/foundation/ui/pictures/Lightbox';
import { downloadMedia, shareMedia } from '../mediaActions';
import type { GalleryItem } from '../types';
import { deletePicture } from './deletePicture';
import { attachPicture, attachPictureInAnimateMode } from './galleryPhotos';
import { pressPictureButton } from './pressButton';

const MediaDetailDialog = lazyDialog(() => import('../viewer/MediaDetailDialog'));

interface StudioDetailProps {
  picture: GalleryItem;
  steps: LightboxSteps;
  onClose: () => void;
}

/** Shows one of the studio's pictures in full size, with everything that the user can do with it. */
export function StudioDetail({ picture, steps, onClose }: StudioDetailProps) {
  const andClose = (act: (item: GalleryItem) => unknown) => () => {
    onClose();
    void act(picture);
  };

  return (
    <MediaDetailDialog
      isOpen
      onClose={onClose}
      media={picture}
      steps={steps}
      onDownload={downloadMedia}
      onCopyLink={shareMedia}
      onUseImage={attachPicture}
      onAnimate={andClose(attachPictureInAnimateMode)}
      onMidjourneyAction={(value) => void pressPictureButton(value, picture)}
      onDelete={picture.isSample ? undefined : () => deletePicture(picture) && onClose()}
    />
  );
}
