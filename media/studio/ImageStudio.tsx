// The tab that makes pictures: what was made and is being made, and over it the place where the next one is described.
import { type RefObject, useEffect, useMemo, useRef, useState } from 'react';
import { useFileDrag } from '~/attachments/fileDrag';
import type { ChatTabScreenProps } from '~/chat/chatTab';
import { sessionRefusalStore } from '~/foundation/http/retryAfterSignIn';
import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';
import { useBackOnline } from '~/foundation/ui/lateParts/missingParts';
import { ChatErrorBox } from '~/messages/message/ErrorPanels';
import { SidebarHandle } from '~/messages/SidebarHandle';
import { MediaMasonryGrid } from '../grid/MediaMasonryGrid';
import { downloadMedia, shareMedia } from '../mediaActions';
import { createSamplePictures } from '../mediaExamples';
import type { ProcessingItem } from '../types';
import { useRefreshMediaOnReturn } from '../useRefreshMediaOnReturn';
import { useShownItem } from '../useShownItem';
import { GenerationComposer } from './composer/GenerationComposer';
import { attachDroppedPhotos } from './composer/studioDraft';
import { deletePicture } from './deletePicture';
import { attachPictureInAnimateMode } from './galleryPhotos';
import styles from './ImageStudio.module.css';
import { loadMorePictures, pictureStore, refreshPictures, refreshPicturesInBackground } from './pictureList';
import {
  openOrdersOf,
  ordersInProgress,
  ordersInProgressOfThisBrowserTab,
  type PictureOrder,
  pictureRequests,
} from './pictureRequests';
import { StudioDetail } from './StudioDetail';
import { markStudioOpen } from './studioStore';
import { syncPictureRequests } from './syncPictureRequests';
import { useLoadMoreNearEnd } from './useLoadMoreNearEnd';

const OriginalImagesViewer = lazyDialog(() => import('../viewer/OriginalImagesViewer'));

const cardOf = ({ id, title, progressConfig, aspectRatio }: PictureOrder): ProcessingItem => {
  return { id, isProcessing: true, modelName: title, progressConfig, aspectRatio };
};

/** Whoever has no pictures yet sees what the models can do. */
function useShownPictures() {
  const { items: pictures, hasLoaded } = pictureStore();
  const { orders } = pictureRequests.store();
  const cards = useMemo(() => ordersInProgress(orders).map(cardOf).reverse(), [orders]);
  const isEmpty = pictures.length === 0 && cards.length === 0;
  const hasSamples = isEmpty && hasLoaded;
  const shown = useMemo(() => (hasSamples ? createSamplePictures() : pictures), [hasSamples, pictures]);
  const items = useMemo(() => [...cards, ...shown], [cards, shown]);
  return { shown, items, hasSamples, isLoading: isEmpty && !hasLoaded };
}

/** Whoever has scrolled down sees that his order has been taken. Those of other windows leave him where he is. */
function useScrollToNewCards(gallery: RefObject<HTMLElement | null>): void {
  useEffect(
    () =>
      pictureRequests.store.subscribe((_, { orders: before }) => {
        const known = openOrdersOf(before).map(({ id }) => id);
        const isNew = ordersInProgressOfThisBrowserTab().some(({ id }) => !known.includes(id));
        if (isNew) gallery.current?.scrollTo({ top: 0, behavior: 'smooth' });
      }),
    [gallery],
  );
}

export default function ImageStudio({ onOpenList }: ChatTabScreenProps) {
  const { t } = useLanguage();
  const { shown, items, hasSamples, isLoading } = useShownPictures();
  const { hasFailed, hasMore, isLoading: isPageLoading } = pictureStore();
  const { shownItem, show, close, steps } = useShownItem(shown, {
    hasMore,
    isLoading: isPageLoading,
    loadMore: loadMorePictures,
  });
  const { isDragActive, dropZone } = useFileDrag(attachDroppedPhotos);
  const [photosShown, setPhotosShown] = useState<readonly string[]>([]);
  const sessionRefusal = sessionRefusalStore(({ refusal }) => refusal);
  const end = useRef<HTMLDivElement>(null);
  useLoadMoreNearEnd(end, loadMorePictures, !hasSamples && !isLoading);
  useBackOnline(loadMorePictures, hasFailed);

  const gallery = useRef<HTMLDivElement>(null);
  useScrollToNewCards(gallery);
  useRefreshMediaOnReturn(
    'pictures',
    refreshPicturesInBackground,
    // The service may list a picture before its card has heard of it.
    () =>
      !shownItem &&
      !gallery.current?.scrollTop &&
      ordersInProgress(pictureRequests.store.getState().orders).length === 0,
  );

  useEffect(() => {
    void refreshPictures({ isInUse: false });
    void syncPictureRequests();
    return markStudioOpen();
  }, []);

  // Where the next picture would stand; samples are no pictures of the user's.
  const retryButton = hasFailed && (
    <div className={styles.again}>
      <AppButton onClick={() => loadMorePictures()}>{t('common:repeat')}</AppButton>
    </div>
  );

  return (
    <section className={styles.studio} aria-label={t('common:images')} {...dropZone}>
      {onOpenList && <SidebarHandle onOpen={onOpenList} />}
      <div ref={gallery} className={styles.gallery}>
        <div className={styles.pictures}>
          {hasSamples && retryButton}
          <MediaMasonryGrid
            items={items}
            isLoading={isLoading}
            label={t('common:images')}
            onImageClick={show}
            onDownload={downloadMedia}
            onCopyLink={shareMedia}
            onAnimate={attachPictureInAnimateMode}
            onDelete={hasSamples ? undefined : deletePicture}
          />
          <div ref={end} className={styles.end} />
          {!hasSamples && retryButton}
        </div>
      </div>
      {shownItem && <StudioDetail picture={shownItem} steps={steps} onClose={close} />}
      <div className={styles.composer}>
        {sessionRefusal && (
          <div className={styles.sessionEnd}>
            <ChatErrorBox error={sessionRefusal} isSignedIn hasRequestsLeft />
          </div>
        )}
        <GenerationComposer isDragActive={isDragActive} onShowPhotos={setPhotosShown} />
      </div>
      {photosShown.length > 0 && (
        <OriginalImagesViewer isOpen onClose={() => setPhotosShown([])} images={photosShown} />
      )}
    </section>
  );
}
