// The studio: the finished pictures, those in progress, and the composer for the next one.
import { type RefObject, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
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

const cardOf = ({ id, title, progressConfig, aspectRatio, cardRatio }: PictureOrder): ProcessingItem => {
  return { id, isProcessing: true, modelName: title, progressConfig, aspectRatio: aspectRatio ?? cardRatio };
};

/**
 * Returns the pictures that the studio shows, and the cards of those in progress. A user without pictures sees examples
 * of what the models can do.
 */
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

/**
 * Scrolls to the top when the user has ordered a picture, so that they see its card. Orders of other browser tabs don't
 * scroll.
 */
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

/** Shows the user's pictures, those in progress, and the composer for the next ones. */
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
  const gallery = useRef<HTMLDivElement>(null);
  const end = useRef<HTMLDivElement>(null);
  useLoadMoreNearEnd(gallery, end, loadMorePictures, !hasSamples && !isLoading);
  useBackOnline(loadMorePictures, hasFailed);
  useScrollToNewCards(gallery);
  // While a picture is open or the gallery is scrolled down, the pictures must not move or disappear.
  const isAtStart = () => !shownItem && !gallery.current?.scrollTop;
  const isStillAtStart = useEffectEvent(isAtStart);
  useRefreshMediaOnReturn(
    'pictures',
    refreshPicturesInBackground,
    // No refresh while pictures are in progress, because a new picture could appear beside its own progress card.
    () => isAtStart() && ordersInProgress(pictureRequests.store.getState().orders).length === 0,
  );

  useEffect(() => {
    void refreshPictures(() => isStillAtStart());
    void syncPictureRequests();
    return markStudioOpen();
  }, []);

  // The retry button comes after the user's last picture. If only examples are shown, the button is above them.
  const retryButton = hasFailed && (
    <div className={styles.again}>
      <AppButton onClick={() => loadMorePictures()}>{t('common:repeat')}</AppButton>
    </div>
  );

  return (
    <section className={styles.studio} aria-label={t('common:images')} {...dropZone}>
      {onOpenList && <SidebarHandle onOpen={onOpenList} />}
      <div ref={gallery} className={styles.gallery}>
        <div className={styles.pictures} data-beside-handle={onOpenList ? true : undefined}>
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
