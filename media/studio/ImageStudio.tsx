// The tab that makes pictures: what was made and is being made, and over it the place where the next one is described.
import { type RefObject, useEffect, useMemo, useRef, useState } from 'react';
import { useFileDrag } from '~/chat/attachments/fileDrag';
import type { ChatTabScreenProps } from '~/chat/chatTab';
import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';
import { SidebarHandle } from '~/messages/SidebarHandle';
import { MediaMasonryGrid } from '../grid/MediaMasonryGrid';
import { downloadMedia, shareMedia } from '../mediaActions';
import { samplePictures } from '../mediaExamples';
import { GenerationComposer } from './composer/GenerationComposer';
import { dropPhotos } from './composer/studioDraft';
import { deletePicture } from './deletePicture';
import { animatePicture } from './galleryPhotos';
import styles from './ImageStudio.module.css';
import { loadFirstPage, loadNextPage } from './picturePages';
import { StudioDetail } from './StudioDetail';
import { openStudio, studioStore } from './studioStore';
import { followRequests } from './unfinishedRequests';
import { useNearEnd } from './useNearEnd';

const OriginalImagesViewer = lazyDialog(() => import('../viewer/OriginalImagesViewer'));

/** Whoever has no pictures yet sees what the models can do. */
function useShownPictures() {
  const { pictures, cards, hasLoaded } = studioStore();
  const isEmpty = pictures.length === 0 && cards.length === 0;
  const hasSamples = isEmpty && hasLoaded;
  const shown = useMemo(() => (hasSamples ? samplePictures() : pictures), [hasSamples, pictures]);
  const items = useMemo(() => [...cards, ...shown], [cards, shown]);
  return { shown, items, hasSamples, isLoading: isEmpty && !hasLoaded };
}

/** Whoever has scrolled down sees that his order has been taken. */
function useNewCardsInView(gallery: RefObject<HTMLElement | null>): void {
  useEffect(
    () =>
      studioStore.subscribe(({ cards }, before) => {
        if (cards.length > before.cards.length) gallery.current?.scrollTo({ top: 0, behavior: 'smooth' });
      }),
    [gallery],
  );
}

export default function ImageStudio({ onOpenList }: ChatTabScreenProps) {
  const { t } = useLanguage();
  const { shown, items, hasSamples, isLoading } = useShownPictures();
  const hasFailed = studioStore((state) => state.hasFailed);
  const [shownId, setShownId] = useState<number | null>(null);
  const { isDragActive, dropZone } = useFileDrag(dropPhotos);
  const [photosShown, setPhotosShown] = useState<readonly string[]>([]);
  const end = useRef<HTMLDivElement>(null);
  useNearEnd(end, loadNextPage, !hasSamples && !isLoading);

  const gallery = useRef<HTMLDivElement>(null);
  useNewCardsInView(gallery);

  useEffect(() => {
    void loadFirstPage();
    followRequests();
    return openStudio();
  }, []);

  // Where the next picture would stand; samples are no pictures of the user's.
  const again = hasFailed && (
    <div className={styles.again}>
      <AppButton onClick={() => loadNextPage()}>{t('common:repeat')}</AppButton>
    </div>
  );

  return (
    <section className={styles.studio} aria-label={t('common:images')} {...dropZone}>
      {onOpenList && <SidebarHandle onOpen={onOpenList} />}
      <div ref={gallery} className={`${styles.gallery} custom-scrollbar`}>
        <div className={styles.pictures}>
          {hasSamples && again}
          <MediaMasonryGrid
            items={items}
            isLoading={isLoading}
            label={t('common:images')}
            onImageClick={setShownId}
            onDownload={downloadMedia}
            onCopyLink={shareMedia}
            onAnimate={animatePicture}
            onDelete={hasSamples ? undefined : deletePicture}
          />
          <div ref={end} className={styles.end} />
          {!hasSamples && again}
        </div>
      </div>
      <StudioDetail pictures={shown} shownId={shownId} onShow={setShownId} />
      <div className={styles.composer}>
        <GenerationComposer isDragActive={isDragActive} onShowPhotos={setPhotosShown} />
      </div>
      {photosShown.length > 0 && (
        <OriginalImagesViewer isOpen onClose={() => setPhotosShown([])} images={photosShown} />
      )}
    </section>
  );
}
