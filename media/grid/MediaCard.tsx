import type { ReactNode } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { TouchTooltip } from '~/foundation/ui/controls/TouchTooltip';
import { DownloadIcon } from '~/foundation/ui/icons/DownloadIcon';
import { LinkIcon } from '~/foundation/ui/icons/LinkIcon';
import { SparkleIcon } from '~/foundation/ui/icons/SparkleIcon';
import { TrashIcon } from '~/foundation/ui/icons/TrashIcon';
import { VideoCameraIcon } from '~/foundation/ui/icons/VideoCameraIcon';
import { RetryingPicture } from '~/foundation/ui/pictures/RetryingPicture';
import { toastWhileLoading } from '~/foundation/ui/toasts/toastWhileLoading';
import { modelLabelOf, thumbnailOf } from '../gridEntry';
import { isVideoItem } from '../mediaActions';
import type { GalleryItem } from '../types';
import styles from './MediaCard.module.css';
import { useHoverOrFocus } from './useHoverOrFocus';
import { useInertWhenDeleted } from './useInertWhenDeleted';

/** What the user can do with an item in the grid. An action without a function has no button. */
export interface CardActions {
  onAnimate?: (item: GalleryItem) => void;
  onDownload?: (item: GalleryItem) => Promise<void>;
  onCopyLink?: (item: GalleryItem) => void;
  onDelete?: (item: GalleryItem) => void;
}

interface MediaCardProps extends CardActions {
  item: GalleryItem;
  /** Mobile devices have no mouse that could rest on the card, so it shows only the picture. */
  isMobile: boolean;
  onOpen?: (item: GalleryItem) => void;
  /** Called with the loaded picture's height for a width of 1. Only set if the service has sent no aspect ratio. */
  onMeasure?: (relativeHeight: number) => void;
}

/** Shows one finished picture or film in a masonry grid, with its buttons. */
export function MediaCard({ item, isMobile, onOpen, onMeasure, ...actions }: MediaCardProps) {
  const { t } = useLanguage();
  const { isHoveredOrFocused, hoverAndFocusHandlers } = useHoverOrFocus();
  const inertWhenDeleted = useInertWhenDeleted(item);
  const source = thumbnailOf(item);
  const name = item.prompt || modelLabelOf(item) || t(isVideoItem(item) ? 'common:video' : 'image:photo');

  return (
    <div className={styles.card} {...inertWhenDeleted} {...hoverAndFocusHandlers}>
      <button type="button" className={styles.open} aria-label={name} onClick={() => onOpen?.(item)}>
        {source && (
          <RetryingPicture
            src={source}
            alt={item.prompt ?? ''}
            loading="lazy"
            decoding="async"
            draggable={false}
            onLoad={({ currentTarget: { naturalWidth, naturalHeight } }) => {
              if (naturalWidth > 0) onMeasure?.(naturalHeight / naturalWidth);
            }}
          />
        )}
      </button>
      {isVideoItem(item) && (
        <span className={styles.film}>
          <VideoCameraIcon size="18px" color="currentColor" />
        </span>
      )}
      {/* Only the card with the mouse or the focus renders its details, because dozens of cards are on the screen. */}
      {!isMobile && isHoveredOrFocused && <CardDetails item={item} {...actions} />}
    </div>
  );
}

const icon = { size: '18px', color: 'currentColor' };

function CardDetails({ item, onAnimate, onDownload, onCopyLink, onDelete }: { item: GalleryItem } & CardActions) {
  const { t } = useLanguage();
  const modelLabel = modelLabelOf(item);
  return (
    <div className={styles.details}>
      {item.prompt && <p>{item.prompt}</p>}
      {modelLabel && <span className={styles.maker}>{modelLabel}</span>}
      <div className={styles.actions}>
        {!isVideoItem(item) && (
          <CardButton label={t('image:animate_photo')} onClick={onAnimate && (() => onAnimate(item))}>
            <SparkleIcon {...icon} />
          </CardButton>
        )}
        <CardButton label={t('common:load')} onClick={onDownload && (() => toastWhileLoading(onDownload(item)))}>
          <DownloadIcon {...icon} />
        </CardButton>
        <CardButton label={t('common:copy_link')} onClick={onCopyLink && (() => onCopyLink(item))}>
          <LinkIcon {...icon} />
        </CardButton>
        <CardButton label={t('image:delete')} onClick={onDelete && (() => onDelete(item))}>
          <TrashIcon {...icon} />
        </CardButton>
      </div>
    </div>
  );
}

function CardButton({ label, onClick, children }: { label: string; onClick?: () => void; children: ReactNode }) {
  if (!onClick) return null;
  return (
    <TouchTooltip label={label} position="top" opensByTap={false}>
      <button type="button" aria-label={label} onClick={onClick}>
        {children}
      </button>
    </TouchTooltip>
  );
}
