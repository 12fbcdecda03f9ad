// The gallery: all pictures and films that the user has made, to find, view and delete.
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { Link } from 'react-router';
import { sessionRefusalStore } from '~/foundation/http/retryAfterSignIn';
import { useErrorRedirect } from '~/foundation/shell/address/errorRedirect';
import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';
import { useBackOnline } from '~/foundation/ui/lateParts/missingParts';
import { NothingFound } from '~/foundation/ui/NothingFound';
import { useIsNarrow } from '~/foundation/ui/screen';
import { ChatErrorBox } from '~/messages/message/ErrorPanels';
import { ScrollButtons } from '~/messages/ScrollButtons';
import { Spinner } from '~/messages/Spinner';
import { WindowedCards } from '../grid/WindowedCards';
import type { GalleryItem } from '../types';
import { useRefreshMediaOnReturn } from '../useRefreshMediaOnReturn';
import { useShownItem } from '../useShownItem';
import { STUDIO_ADDRESS } from './chatPageLinks';
import { GalleryControls } from './GalleryControls';
import styles from './GalleryScreen.module.css';
import { GalleryTile } from './GalleryTile';
import { changeGalleryQuery, galleryStore, loadGallery, loadMore, refreshInBackground } from './galleryStore';
import { addMeasuredHeight, filterGalleryItems, type MeasuredHeights, placeTiles } from './galleryView';
import { followRunningFilms } from './runningFilms';

/**
 * The dynamic import keeps the viewer and what only it uses out of the gallery page's own code.
 */
const GalleryViewer = lazyDialog(() => import('./GalleryViewer'));

/**
 * Loads the list when the page opens and follows unfinished films for as long as it stays open.
 */
function useGalleryVisit(): void {
  const leave = useErrorRedirect();
  useEffect(() => {
    // The loading isn't awaited, so the films are followed even before the list has arrived. What
    // `followRunningFilms` returns is the effect's cleanup: without the `return`, the following
    // would go on after the user has left the page.
    loadGallery().catch(leave);
    return followRunningFilms();
  }, [leave]);
}

/**
 * Applies the filters to the items that the store holds. The memo matters beyond the saved work: a
 * change of, say, `isLoading` alone gives back the same array, and `Tiles` computes new places
 * whenever it gets a new one.
 */
function useShownItems(): readonly GalleryItem[] {
  const { items, filter, hasOnlyFavorites } = galleryStore();
  return useMemo(() => filterGalleryItems({ items, filter, hasOnlyFavorites }), [items, filter, hasOnlyFavorites]);
}

/** Shows the gallery page, which contains all of the user's pictures and films. */
export function GalleryScreen() {
  const { t } = useLanguage();
  const items = useShownItems();
  const { hasMore, isLoading, offset, hasFailed: hasPageFailed } = galleryStore();
  // If only a later page has failed to load, the items of the earlier pages are still shown.
  const hasFailed = hasPageFailed && offset === 0;
  // The viewer steps through the same filtered array that the tiles show, so both have the same
  // order.
  const { shownItem, show, close, steps } = useShownItem(items, { hasMore, isLoading, loadMore, isCircular: true });
  const sessionRefusal = sessionRefusalStore(({ refusal }) => refusal);
  const scroller = useRef<HTMLDivElement>(null);
  // True once the user has scrolled by more than one screen: with a height of 800, from 801 on.
  // Most scroll events set the value it already has, which costs no new rendering of the page.
  const [isFarDown, setIsFarDown] = useState(false);
  useGalleryVisit();
  // The last function is true only while no item is open and the list is at its top. A scroller
  // that isn't there yet counts as being at the top, too. Elsewhere, new items at the start could
  // move what the user is looking at.
  useRefreshMediaOnReturn('gallery', refreshInBackground, () => !shownItem && !scroller.current?.scrollTop);
  // After a failed first page there is nothing to continue from, so the query starts again. After
  // a failed later page, `loadMore` goes on and the items already shown stay.
  useBackOnline(() => (hasFailed ? changeGalleryQuery({}) : loadMore()), hasPageFailed);

  // Exactly one of the retry button, the tiles and `EmptyGallery` is shown. The latter also covers
  // the first loading, when there are no items yet.
  return (
    <main className={styles.frame}>
      <div
        ref={scroller}
        className={styles.scroller}
        onScroll={({ currentTarget: { scrollTop, clientHeight } }) => setIsFarDown(scrollTop > clientHeight)}
      >
        <div className={styles.content}>
          <GalleryControls />
          <ChatErrorBox error={sessionRefusal} isSignedIn hasRequestsLeft />
          {hasFailed && <RetryLoadingButton />}
          {!hasFailed && (items.length > 0 ? <Tiles items={items} onOpen={show} /> : <EmptyGallery />)}
          {!hasFailed && items.length > 0 && <LoadMoreButton />}
        </div>
      </div>
      <ScrollButtons
        of={t('common:gallery')}
        isUpShown={isFarDown}
        isDownShown={false}
        hasNewMessage={false}
        onUp={() => scroller.current?.scrollTo({ top: 0, behavior: 'smooth' })}
        onDown={() => {}}
      />
      {shownItem && <GalleryViewer item={shownItem} steps={steps} onClose={close} />}
    </main>
  );
}

interface TilesProps {
  items: readonly GalleryItem[];
  onOpen: (item: GalleryItem) => void;
}

/**
 * Lays out the tiles in a loop: a tile reports the height of its loaded picture, the height goes
 * into `measured`, and on narrow screens this yields a new `place` function and with it new
 * positions.
 */
function Tiles({ items, onOpen }: TilesProps) {
  const { t } = useLanguage();
  const isNarrow = useIsNarrow();
  const [measured, setMeasured] = useState<MeasuredHeights>(new Map());
  // Wide screens place the tiles without measured heights. These are collected there all the same,
  // so they are at hand if the window becomes narrow. As this stays null meanwhile, a loaded
  // picture doesn't change `place`.
  const usedHeights = isNarrow ? measured : null;
  const place = useCallback(
    (width: number) => placeTiles({ items, width, measured: usedHeights }),
    [items, usedHeights],
  );
  // Several pictures can load before the next rendering. The heights are therefore added to the
  // latest map through an updater function; with `measured` itself, one height could overwrite
  // another.
  return (
    <WindowedCards place={place} label={t('common:gallery')}>
      {(item) => (
        <GalleryTile
          item={item}
          isNarrow={isNarrow}
          onOpen={onOpen}
          onMeasure={(height) => setMeasured((present) => addMeasuredHeight(present, item, height))}
        />
      )}
    </WindowedCards>
  );
}

function LoadMoreButton() {
  const { t } = useLanguage();
  const { isLoading, hasMore } = galleryStore();
  // At the end of the list, nothing is shown. During loading the spinner takes the button's place,
  // so a second press can't ask for the same page.
  if (!hasMore) return null;
  return (
    <div className={styles.more}>
      {isLoading ? <Spinner /> : <AppButton onClick={() => loadMore()}>{t('image:load_more')}</AppButton>}
    </div>
  );
}

/** Loads the gallery again. Shown in place of the items if the first page couldn't be loaded. */
function RetryLoadingButton() {
  const { t } = useLanguage();
  // The empty change names no new filter or search, so the same query is sent again.
  return (
    <div className={styles.nothing}>
      <AppButton onClick={() => changeGalleryQuery({})}>{t('common:repeat')}</AppButton>
    </div>
  );
}

function EmptyGallery() {
  const { t } = useLanguage();
  const { isLoading, hasOnlyFavorites, prompt, filter } = galleryStore();
  // Must come first: while the first page is on its way the list is empty as well, and the texts
  // below would wrongly say that there is nothing.
  if (isLoading) {
    return (
      <div className={styles.waiting} role="status" aria-label={t('common:loading')}>
        <Spinner />
      </div>
    );
  }
  // With a filter or search, an empty list only means that nothing matches. Without them the user
  // has no items at all and gets a link for making one.
  if (hasOnlyFavorites || prompt || filter !== 'all') return <NothingFound className={styles.nothing} />;
  return (
    <div className={styles.nothing}>
      <p>{t('image:no_images')}</p>
      <AppButton component={Link} to={STUDIO_ADDRESS}>
        {t('common:create')}
      </AppButton>
    </div>
  );
}
