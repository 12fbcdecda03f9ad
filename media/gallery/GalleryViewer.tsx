// Shows one item of the gallery above the page: the picture or film, its prompt, and its buttons.
import { useState } from 'react';
import { useNavigate } from 'react-router';
import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { CheckmarkIcon } from '~/foundation/ui/icons/CheckmarkIcon';
import { ChevronLeftIcon } from '~/foundation/ui/icons/ChevronLeftIcon';
import { ChevronRightLineIcon } from '~/foundation/ui/icons/ChevronRightLineIcon';
import { CopyIcon } from '~/foundation/ui/icons/CopyIcon';
import { DownloadIcon } from '~/foundation/ui/icons/DownloadIcon';
import { ExternalLinkIcon } from '~/foundation/ui/icons/ExternalLinkIcon';
import { Lightbox, type LightboxSteps } from '~/foundation/ui/pictures/Lightbox';
import { useCopy } from '~/foundation/ui/useCopy';
import { useSwipeNavigation } from '~/foundation/ui/useSwipeNavigation';
import { MediaActionButtons } from '~/messages/message/MediaActionButtons';
import { Spinner } from '~/messages/Spinner';
import { TRUSTED_TASK_STATE } from '../chatPage/useLinkTasks';
import { useIsDeletionRequested } from '../deleteMedia';
import { modelLabelOf } from '../gridEntry';
import { downloadMedia, isVideoItem, mediaAddressOf } from '../mediaActions';
import { sourceAddressesOf } from '../sourceAddresses';
import type { GalleryItem } from '../types';
import OriginalImagesViewer from '../viewer/OriginalImagesViewer';
import { addressOfButton } from './chatPageLinks';
import { FavoriteButton } from './FavoriteButton';
import styles from './GalleryViewer.module.css';
import { changeFavorite, deleteGalleryItem } from './galleryActions';
import { PromptBox } from './PromptBox';
import { useFilmProgress } from './runningFilms';
import { ShownMedia } from './ShownMedia';

/** Longer prompts get a wider box. */
const LONG_PROMPT_LENGTH = 100;

interface GalleryViewerProps {
  item: GalleryItem;
  /**
   * The handlers for the previous and next item can be missing; the swipe gesture and both sets of
   * step buttons use the same ones.
   */
  steps: LightboxSteps;
  onClose: () => void;
}

/** Shows one picture or film above the gallery, with its prompt and buttons. */
export default function GalleryViewer({ item, steps, onClose }: GalleryViewerProps) {
  const { t } = useLanguage();
  const navigate = useNavigate();
  const [areSourcesShown, setAreSourcesShown] = useState(false);
  // A swipe leads to the same items as the step buttons. During the swipe the offset moves the
  // picture along: React turns -40 into "-40px".
  const { swipeOffset, swipeHandlers } = useSwipeNavigation({
    goToNext: steps.onNext,
    goToPrevious: steps.onPrevious,
  });
  // Undefined unless the film is still being made. It decides both what `ShownMedia` displays and
  // whether the buttons below can be used.
  const progressConfig = useFilmProgress(item);
  const isFilm = isVideoItem(item);
  const { prompt = '' } = item;
  const modelLabel = modelLabelOf(item);
  // Films get an empty list. Without sources, `PromptBox` receives no handler for showing them.
  const sources = isFilm ? [] : sourceAddressesOf(item);

  // The key of `PromptBox` joins type and id, because a picture and a film could share a number:
  // "image-7" and "video-7" stay distinct. Stepping to another item thus creates a new box,
  // without state left from the previous one. The `|| undefined` after the data attributes removes
  // them when they don't apply; React would write `false` as the text "false", and a style rule
  // that asks only for the attribute's presence would still match. A prompt of 100 characters gets
  // the normal box, one of 101 the wide box.
  return (
    <>
      <Lightbox
        isOpen
        onClose={onClose}
        label={prompt || modelLabel || t('image:photo')}
        steps={steps}
        className={styles.viewer}
      >
        <div
          {...swipeHandlers}
          className={styles.media}
          data-swiped={swipeOffset !== 0 || undefined}
          data-loading={steps.isNextLoading || undefined}
          style={{ translate: swipeOffset }}
        >
          <ShownMedia item={item} progressConfig={progressConfig} />
          {steps.isNextLoading && <Spinner />}
        </div>
        <NarrowSteps {...steps} />
        <div
          className={styles.about}
          data-film={isFilm || undefined}
          data-long={prompt.length > LONG_PROMPT_LENGTH || undefined}
        >
          {(prompt || modelLabel) && (
            <PromptBox
              key={`${item.mediaType}-${item.id}`}
              prompt={prompt}
              modelLabel={modelLabel}
              isFilm={isFilm}
              onShowSources={sources.length > 0 ? () => setAreSourcesShown(true) : undefined}
            />
          )}
          <div className={styles.actions}>
            {!isFilm && (
              <MediaActionButtons
                buttons={item.buttons ?? []}
                onPress={(button) => navigate(addressOfButton(button, item), { state: TRUSTED_TASK_STATE })}
              />
            )}
            <ItemActions item={item} isUnfinished={progressConfig !== undefined} />
          </div>
        </div>
      </Lightbox>
      <OriginalImagesViewer isOpen={areSourcesShown} onClose={() => setAreSourcesShown(false)} images={sources} />
    </>
  );
}

/** The buttons for the previous and the next item on narrow screens. Wide screens have them at the edges. */
function NarrowSteps({ onPrevious, onNext, isNextLoading }: LightboxSteps) {
  const { t } = useLanguage();
  // Both handlers are needed: if either is missing, neither button is shown. While the next item
  // is loading, only the way forward is blocked.
  if (!onPrevious || !onNext) return null;
  return (
    <div className={styles.steps}>
      <IconButton size={44} label={t('common:back')} onClick={onPrevious}>
        <ChevronLeftIcon size="24px" color="currentColor" />
      </IconButton>
      <IconButton size={44} label={t('common:next')} disabled={isNextLoading} onClick={onNext}>
        <ChevronRightLineIcon size="24px" color="currentColor" />
      </IconButton>
    </div>
  );
}

/**
 * Spread into the icons of `ItemActions`, so that they share one size and take the colour of their
 * button's text.
 */
const icon = { size: '16px', color: 'currentColor' };

/** The buttons can't be pressed while a film is still being made. */
function ItemActions({ item, isUnfinished }: { item: GalleryItem; isUnfinished: boolean }) {
  const { t } = useLanguage();
  // False during the time for "undo", so the spinner in the delete button appears only when the
  // request is made.
  const isDeletionRequested = useIsDeletionRequested(item);
  const [isDownloading, setIsDownloading] = useState(false);
  // A link can't be disabled as a button can. Without an address, the `a` element has no `href`,
  // so it can't be followed or reached with the Tab key, and the copy button isn't shown.
  const address = isUnfinished ? undefined : mediaAddressOf(item);
  // Completes a relative address with that of the page, because the copied text must also work
  // outside of it. The fallback only satisfies the type, as the copy button exists only when there
  // is an address.
  const { isCopied, copy } = useCopy(() => new URL(address ?? '', window.location.href).href);

  const download = () => {
    setIsDownloading(true);
    // `finally` enables the button again after a failed download as well; otherwise it would stay
    // blocked with its spinner. The flag is set before the download starts, so that a second press
    // can't start another.
    downloadMedia(item).finally(() => setIsDownloading(false));
  };

  // The delete button keeps its `aria-label`, because the spinner replaces its visible text and
  // would leave it without a name. In an unfinished film, the favourite, download and delete
  // buttons are all disabled.
  return (
    <>
      <div className={styles.row}>
        <FavoriteButton
          className={styles.action}
          isFavorite={item.isFavorite ?? false}
          isDisabled={isUnfinished}
          onClick={() => changeFavorite(item)}
        />
        <IconButton
          size={32}
          className={styles.action}
          label={t('common:load')}
          disabled={isUnfinished || isDownloading}
          onClick={download}
        >
          {isDownloading ? <Spinner /> : <DownloadIcon {...icon} />}
        </IconButton>
        <div className={styles.link}>
          <a className={styles.action} href={address} target="_blank" rel="noopener noreferrer">
            {t('common:link')}
            <ExternalLinkIcon {...icon} />
          </a>
          {address && (
            <IconButton size={24} label={t('common:copy_link')} onClick={copy}>
              {isCopied ? <CheckmarkIcon {...icon} /> : <CopyIcon {...icon} />}
            </IconButton>
          )}
        </div>
      </div>
      <button
        type="button"
        className={`${styles.action} ${styles.delete}`}
        aria-label={t('image:delete')}
        aria-busy={isDeletionRequested || undefined}
        disabled={isUnfinished}
        onClick={() => deleteGalleryItem(item)}
      >
        {isDeletionRequested ? <Spinner /> : t('image:delete')}
      </button>
    </>
  );
}
