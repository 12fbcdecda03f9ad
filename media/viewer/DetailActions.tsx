/*
 * Draws a row of icon buttons for one picture or film and hands each press to a callback from the
 * parent component. A button appears only if its callback was given, and repeating and animating
 * are offered for pictures but not for films. The only state is whether a download is running,
 * which blocks that button until the promise settles. Repeating also closes the dialog, while the
 * other buttons leave closing to the parent.
 */
import { type ReactNode, useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { TouchTooltip } from '~/foundation/ui/controls/TouchTooltip';
import { DownloadIcon } from '~/foundation/ui/icons/DownloadIcon';
import { LinkIcon } from '~/foundation/ui/icons/LinkIcon';
import { RefreshIcon } from '~/foundation/ui/icons/RefreshIcon';
import { SparkleIcon } from '~/foundation/ui/icons/SparkleIcon';
import { TrashIcon } from '~/foundation/ui/icons/TrashIcon';
import { Spinner } from '~/messages/Spinner';
import { isVideoItem } from '../mediaActions';
import { REPEAT_BUTTON } from '../mediaButtons';
import type { GalleryItem } from '../types';
import styles from './DetailActions.module.css';
import { REROLL_BUTTON } from './midjourneyButtons';

export interface DetailActionProps {
  media: GalleryItem;
  onClose: () => void;
  onDelete?: (item: GalleryItem) => void;
  onDownload?: (item: GalleryItem) => Promise<void>;
  onCopyLink?: (item: GalleryItem) => Promise<void>;
  onAnimate?: (item: GalleryItem) => void;
  /** Presses one of the buttons that the service offers for the picture, such as "repeat". */
  onMidjourneyAction?: (button: string, id: number) => void;
}

const icon = { size: '20px', color: 'currentColor' };

/** The buttons of `MediaDetailDialog`, such as "download" and "delete". */
export function DetailActions(props: DetailActionProps) {
  const { media, onClose, onDelete, onDownload, onCopyLink, onAnimate, onMidjourneyAction } = props;
  const { t } = useLanguage();
  const [isDownloading, setIsDownloading] = useState(false);
  const isPicture = !isVideoItem(media);

  async function download() {
    setIsDownloading(true);
    // `finally` runs after a failure too, so the button can be pressed again. Without `onDownload`
    // the optional call would skip the whole chain, `finally` included, and leave the flag set.
    // This function therefore counts on its button being drawn only when the callback exists.
    await onDownload?.(media).finally(() => setIsDownloading(false));
  }

  function repeat() {
    // `REPEAT_BUTTON` wins if the item lists it. Otherwise, also when the item has no list at all,
    // `REROLL_BUTTON` is sent: the list ['U1', '🔄'] leads to '🔄'.
    onMidjourneyAction?.(media.buttons?.includes(REPEAT_BUTTON) ? REPEAT_BUTTON : REROLL_BUTTON, media.id);
    onClose();
  }

  return (
    <div className={styles.actions}>
      {onDownload && (
        <Action label={t('common:load')} isDisabled={isDownloading} onClick={download}>
          {isDownloading ? <Spinner /> : <DownloadIcon {...icon} />}
        </Action>
      )}
      {onCopyLink && (
        <Action label={t('common:copy_link')} onClick={() => void onCopyLink(media)}>
          <LinkIcon {...icon} />
        </Action>
      )}
      {isPicture && onMidjourneyAction && (
        <Action label={t('common:repeat')} isDisabled={!media.buttonId} onClick={repeat}>
          <RefreshIcon {...icon} />
        </Action>
      )}
      {isPicture && onAnimate && (
        <Action label={t('image:animate_photo')} onClick={() => onAnimate(media)}>
          <SparkleIcon {...icon} />
        </Action>
      )}
      {onDelete && (
        <Action label={t('image:delete')} onClick={() => onDelete(media)}>
          <TrashIcon {...icon} />
        </Action>
      )}
    </div>
  );
}

interface ActionProps {
  label: string;
  isDisabled?: boolean;
  onClick: () => void;
  children: ReactNode;
}

/**
 * The children are just an icon or a spinner, so the label has to serve twice: as the hint and as
 * the button's accessible name.
 */
const Action = ({ label, isDisabled, onClick, children }: ActionProps) => (
  <TouchTooltip label={label} position="top" opensByTap={false}>
    <button type="button" data-once aria-label={label} disabled={isDisabled} onClick={onClick}>
      {children}
    </button>
  </TouchTooltip>
);
