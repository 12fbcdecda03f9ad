// The tab in which a visitor can make a few free pictures. Below them it shows example pictures of image models. The tab
// looks like the studio for users, so it uses the studio's styles, but it doesn't load the studio's code.
import { useMemo } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';
import { MediaMasonryGrid } from '~/media/grid/MediaMasonryGrid';
import { isProcessing } from '~/media/gridEntry';
import { downloadMedia, shareMedia } from '~/media/mediaActions';
import { createSamplePictures } from '~/media/mediaExamples';
import studioStyles from '~/media/studio/ImageStudio.module.css';
import type { GalleryItem, GridEntry } from '~/media/types';
import { useShownItem } from '~/media/useShownItem';
import { getShortChatModelName } from '~/models/modelNames';
import { FreeImageComposer } from './FreeImageComposer';
import { FREE_IMAGE_MODEL, type FreePicture, freePictureStore } from './freePictures';
import { openSignUpGate } from './signUpGate';

const MediaDetailDialog = lazyDialog(() => import('~/media/viewer/MediaDetailDialog'));

const progressConfig = { time: 6000, step: 5 };

/** Lets a visitor make a few free pictures, and shows example pictures below them. */
export default function FreeImages() {
  return (
    <div className={studioStyles.studio}>
      <Gallery />
      <div className={studioStyles.composer}>
        <FreeImageComposer />
      </div>
    </div>
  );
}

function toGridEntry({ id, address, prompt }: FreePicture): GridEntry {
  const modelLabel = getShortChatModelName(FREE_IMAGE_MODEL, 'image');
  if (!address) return { id: `free-picture-${id}`, isProcessing: true, modelName: modelLabel, progressConfig };
  return { id, mediaType: 'image', imageUrl: address, prompt, imageGenerationType: modelLabel };
}

function Gallery() {
  const { t } = useLanguage();
  const pictures = freePictureStore((state) => state.pictures);
  const examples = useMemo(createSamplePictures, []);
  const items = useMemo(() => [...pictures.map(toGridEntry), ...examples], [pictures, examples]);
  const finished = items.filter((entry): entry is GalleryItem => !isProcessing(entry));
  const { shownItem, show, close, steps } = useShownItem(finished);

  return (
    <section className={studioStyles.gallery} aria-label={t('common:create_a_images')}>
      <div className={studioStyles.pictures}>
        <MediaMasonryGrid items={items} onImageClick={show} onDownload={downloadMedia} onCopyLink={shareMedia} />
      </div>
      {shownItem && (
        <MediaDetailDialog
          isOpen
          onClose={close}
          media={shownItem}
          steps={steps}
          onDownload={downloadMedia}
          onCopyLink={shareMedia}
          onDelete={() => {
            openSignUpGate();
            close();
          }}
          onUseImage={openSignUpGate}
        />
      )}
    </section>
  );
}
