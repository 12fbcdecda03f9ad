// Shows one item of the gallery above the page: the picture or film, its prompt, and its buttons.
import { type ReactNode, useState } from 'react';
import { useNavigate } from 'react-router';
import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { CheckmarkIcon } from '~/foundation/ui/icons/CheckmarkIcon';
import { ChevronLeftIcon } from '~/foundation/ui/icons/ChevronLeftIcon';
import { ChevronRightLineIcon } from '~/foundation/ui/icons/ChevronRightLineIcon';
import { DownloadIcon } from '~/foundation/ui/icons/DownloadIcon';
import { ExternalLinkIcon } from '~/foundation/ui/icons/ExternalLinkIcon';
import { LinkIcon } from '~/foundation/ui/icons/LinkIcon';
import { TrashIcon } from '~/foundation/ui/icons/TrashIcon';
import { Lightbox, type LightboxSteps } from '~/foundation/ui/pictures/Lightbox';
import { useCopy } from '~/foundation/ui/useCopy';
import { useSwipeNavigation } from '~/foundation/ui/useSwipeNavigation';
import { MediaActionButtons } from '~/messages/message/MediaActionButtons';
import { Spinner } from '~/messages/Spinner';
import { useIsBeingDeleted } from '../deleteMedia';
import { modelLabelOf } from '../gridEntry';
import { downloadMedia, isVideoItem, mediaAddressOf } from '../mediaActions';
import type { GalleryItem } from '../types';
import { TRUSTED_TASK_STATE } from '../useLinkTasks';
import { REROLL_BUTTON } from '../viewer/midjourneyButtons';
import OriginalImagesViewer from '../viewer/OriginalImagesViewer';
import { sourceAddressesOf } from '../viewer/sourceAddresses';
import { addressOfButton } from './chatPageLinks';
import { FavoriteButton } from './FavoriteButton';
import styles from './GalleryViewer.module.css';
import { changeFavorite, deleteGalleryItem } from './galleryActions';
import { PromptBox } from './PromptBox';
import { useFilmProgress } from './runningFilms';
import { ShownMedia } from './ShownMedia';

const PROMPT_PREVIEW_LENGTH = 180;
const PROMPT_PREVIEW_LENGTH_SHORT = 90;

interface GalleryViewerProps {
  item: GalleryItem;
  steps: LightboxSteps;
  onClose: () => void;
}

/** Shows one picture or film above the gallery, with its prompt and buttons. */
export default function GalleryViewer({ item, steps, onClose }: GalleryViewerProps) {
  const { t } = useLanguage();
  const navigate = useNavigate();
  const [areSourcesShown, setAreSourcesShown] = useState(false);
  const { swipeOffset, swipeHandlers } = useSwipeNavigation({
    goToNext: steps.onNext,
    goToPrevious: steps.onPrevious,
  });
  const progressConfig = useFilmProgress(item);
  const isFilm = isVideoItem(item);
  const { prompt = '' } = item;
  const modelLabel = modelLabelOf(item);
  const sources = isFilm ? [] : sourceAddressesOf(item);

  return (
    <>
      <Lightbox isOpen onClose={onClose} label={prompt || modelLabel || t('image:photo')} steps={steps}>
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
        <div className={styles.about}>
          {(prompt || modelLabel) && (
            <PromptBox
              key={`${item.mediaType}-${item.id}`}
              prompt={prompt}
              modelLabel={modelLabel}
              limit={isFilm ? PROMPT_PREVIEW_LENGTH : PROMPT_PREVIEW_LENGTH_SHORT}
              onShowSources={sources.length > 0 ? () => setAreSourcesShown(true) : undefined}
            />
          )}
          <div className={styles.actions}>
            {!isFilm && (
              <MediaActionButtons
                buttons={rerollLast(item.buttons)}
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

/**
 * Moves the reroll button to the end. Otherwise it would stand between the buttons U1 to U4 and V1 to V4, which fill
 * one row each.
 */
const rerollLast = (buttons: readonly string[] = []) =>
  [...buttons].sort((one, other) => Number(one === REROLL_BUTTON) - Number(other === REROLL_BUTTON));

/** The buttons for the previous and the next item on narrow screens. Wide screens have them at the edges. */
function NarrowSteps({ onPrevious, onNext, isNextLoading }: LightboxSteps) {
  const { t } = useLanguage();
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

const icon = { size: '20px', color: 'currentColor' };

/** All buttons are disabled while a film is still being made. */
function ItemActions({ item, isUnfinished }: { item: GalleryItem; isUnfinished: boolean }) {
  const { t } = useLanguage();
  const isBeingDeleted = useIsBeingDeleted(item);
  const [isDownloading, setIsDownloading] = useState(false);
  const address = mediaAddressOf(item);
  const { isCopied, copy } = useCopy(() => new URL(address ?? '', window.location.href).href);

  const download = () => {
    setIsDownloading(true);
    downloadMedia(item).finally(() => setIsDownloading(false));
  };

  return (
    <div className={styles.row}>
      <FavoriteButton
        isFavorite={item.isFavorite ?? false}
        isDisabled={isUnfinished}
        onClick={() => changeFavorite(item)}
      />
      <Action label={t('common:load')} isDisabled={isUnfinished || isDownloading} onClick={download}>
        {isDownloading ? <Spinner /> : <DownloadIcon {...icon} />}
      </Action>
      <Action label={t('common:copy_link')} isDisabled={isUnfinished} onClick={copy}>
        {isCopied ? <CheckmarkIcon {...icon} /> : <LinkIcon {...icon} />}
      </Action>
      {address && !isUnfinished && (
        <a
          href={address}
          target="_blank"
          rel="noopener noreferrer"
          aria-label={t('common:link')}
          title={t('common:link')}
        >
          <ExternalLinkIcon {...icon} />
        </a>
      )}
      <button
        type="button"
        className={styles.delete}
        disabled={isUnfinished || isBeingDeleted}
        onClick={() => deleteGalleryItem(item)}
      >
        <TrashIcon {...icon} />
        {t('image:delete')}
      </button>
    </div>
  );
}

interface ActionProps {
  label: string;
  isDisabled: boolean;
  onClick: () => void;
  children: ReactNode;
}

const Action = ({ label, isDisabled, onClick, children }: ActionProps) => (
  <IconButton size={44} label={label} disabled={isDisabled} onClick={onClick}>
    {children}
  </IconButton>
);
