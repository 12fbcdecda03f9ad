/*
 * Draws one gallery item as a large button that opens it, with smaller controls laid over the
 * picture. What lies there depends on whether the pointer or the focus is on the tile, whether a
 * film is still being made, and whether a deletion can no longer be undone. The tile keeps no copy
 * of the item's state: presses go to the gallery's actions, and the changed item comes back as a
 * prop. The proportions of the loaded picture go up to the list, which uses them to place the
 * tiles.
 */
import { truncateText } from '~/foundation/format/text';
import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { TrashIcon } from '~/foundation/ui/icons/TrashIcon';
import { VideoCameraIcon } from '~/foundation/ui/icons/VideoCameraIcon';
import { RetryingPicture } from '~/foundation/ui/pictures/RetryingPicture';
import { ChatLoader } from '~/messages/ChatLoader';
import { Spinner } from '~/messages/Spinner';
import { parseGalleryPrompt } from '../galleryPrompt';
import { useHoverOrFocus } from '../grid/useHoverOrFocus';
import { useInertWhenDeleted } from '../grid/useInertWhenDeleted';
import { modelLabelOf } from '../gridEntry';
import { isVideoItem } from '../mediaActions';
import type { GalleryItem } from '../types';
import { FavoriteButton } from './FavoriteButton';
import styles from './GalleryTile.module.css';
import { changeFavorite, deleteGalleryItem } from './galleryActions';
import { tilePictureOf } from './galleryView';
import { PromptLinks } from './PromptLinks';
import { useFilmProgress } from './runningFilms';

/**
 * Applies to the description alone, after the links have been split off from the prompt.
 */
const CAPTION_LENGTH = 50;

interface GalleryTileProps {
  item: GalleryItem;
  /** On narrow screens, the favourite button is always visible, because phones have no mouse that could show it. */
  isNarrow: boolean;
  onOpen: (item: GalleryItem) => void;
  /** Called with the loaded picture's height for a width of 1. */
  onMeasure: (relativeHeight: number) => void;
}

/** Shows one picture or film in the gallery's list. */
export function GalleryTile({ item, isNarrow, onOpen, onMeasure }: GalleryTileProps) {
  const { t } = useLanguage();
  const { isHoveredOrFocused, hoverAndFocusHandlers } = useHoverOrFocus();
  // Once the deletion is requested, the tile takes no more clicks or focus. It can stay on the
  // page for a while even so, because `deleteMedia` removes deleted items together, when no other
  // deletion can be undone.
  const { ref, inert: isDeletionRequested } = useInertWhenDeleted(item);
  // Set while a film is still being made. The progress display then replaces the film icon and the
  // favourite button, and the delete button is left out.
  const progressConfig = useFilmProgress(item);
  // May be undefined. A film then shows only its icon, at 64px in place of 18px.
  const source = tilePictureOf(item);
  const isFilm = isVideoItem(item);
  // The name that screen readers say for the open button; the picture's `alt` is empty so that
  // they don't say it twice. With `||`, an empty prompt also falls through to the model and then
  // to the plain word for a film or photo.
  const name = item.prompt || modelLabelOf(item) || t(isFilm ? 'common:video' : 'image:photo');

  // The small buttons stand beside the open button and not inside it: HTML allows no button within
  // another, and a press on "delete" would also open the item.
  return (
    <div
      className={styles.tile}
      data-test-id="gallery_tile"
      ref={ref}
      inert={isDeletionRequested}
      {...hoverAndFocusHandlers}
    >
      <button type="button" className={styles.open} aria-label={name} onClick={() => onOpen(item)}>
        {source && (
          <RetryingPicture
            src={source}
            alt=""
            loading="lazy"
            decoding="async"
            draggable={false}
            onLoad={({ currentTarget: { naturalWidth, naturalHeight } }) => {
              // A picture of 500 by 750 reports 1.5, so a tile 200 wide needs a height of 300. A
              // width of 0 would give NaN or Infinity and spoil the placement.
              if (naturalWidth > 0) onMeasure(naturalHeight / naturalWidth);
            }}
          />
        )}
      </button>
      {isFilm && !progressConfig && (
        <span className={styles.film} data-alone={!source || undefined}>
          <VideoCameraIcon size={source ? '18px' : '64px'} color="currentColor" />
        </span>
      )}
      {progressConfig ? (
        <div className={styles.progress}>
          <ChatLoader media={{ kind: 'video', id: item.id, progressConfig, createdAt: item.createdAt }} />
        </div>
      ) : (
        (isHoveredOrFocused || isNarrow || item.isFavorite) && (
          <FavoriteButton
            className={styles.favorite}
            isFavorite={item.isFavorite ?? false}
            onClick={() => changeFavorite(item)}
          />
        )
      )}
      {isHoveredOrFocused && <Caption item={item} />}
      {isHoveredOrFocused && !progressConfig && (
        <IconButton
          size={36}
          className={styles.delete}
          label={t('image:delete')}
          aria-busy={isDeletionRequested || undefined}
          onClick={() => deleteGalleryItem(item)}
        >
          {isDeletionRequested ? <Spinner /> : <TrashIcon size="20px" color="currentColor" />}
        </IconButton>
      )}
    </div>
  );
}

function Caption({ item }: { item: GalleryItem }) {
  // Links are shown separately, so a long web address doesn't use up the caption's 50 characters.
  const { links, description } = parseGalleryPrompt(item.prompt);
  return (
    <div className={styles.caption}>
      <PromptLinks links={links} />
      {description && <p>{truncateText(description, CAPTION_LENGTH)}</p>}
      <small>{modelLabelOf(item)}</small>
    </div>
  );
}
