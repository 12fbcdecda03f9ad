// Shows the film of a message, or its pictures in a grid. Buttons delete them or order new versions.
import { type ReactNode, useState } from 'react';
import { safeHref, safeImageSource } from '~/foundation/format/safeHref';
import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { ExternalLinkIcon } from '~/foundation/ui/icons/ExternalLinkIcon';
import { TrashIcon } from '~/foundation/ui/icons/TrashIcon';
import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';
import type { MessageActions } from '../chatViewProps';
import type { ChatMessage } from '../types';
import { MediaActionButtons } from './MediaActionButtons';
import styles from './MediaMessageGrid.module.css';

/**
 * The dynamic import keeps the viewer's code out of this module. The constant stays at module
 * level because a component created during rendering would be a new type each time, and React
 * would then remount it and lose its state.
 */
const PictureViewer = lazyDialog(() => import('~/foundation/ui/pictures/PictureViewer'));

/** Returns the addresses in `images`, or `imageUrl` if `images` is empty. Leaves out unsafe addresses. */
const collectMediaUrls = ({ images, imageUrl }: ChatMessage): string[] =>
  (images?.length ? images : [imageUrl]).map(safeImageSource).filter((address) => address !== undefined);

interface MediaMessageGridProps {
  message: ChatMessage;
  /**
   * Either handler may be missing, and then the buttons that need it aren't drawn.
   */
  actions: Pick<MessageActions, 'onDeleteMedia' | 'onMediaButton'>;
}

/** Shows the pictures or the film of a message. */
export function MediaMessageGrid({ message, actions }: MediaMessageGridProps) {
  const { t } = useLanguage();
  const { isAssistant, mediaButtons = [] } = message;
  const { onDeleteMedia, onMediaButton } = actions;
  // A film takes precedence over pictures. If `safeHref` gives nothing for `videoUrl`, the message
  // falls back to its pictures.
  const film = safeHref(message.videoUrl);
  // `imageUrl` counts only if `images` is missing or empty. With two entries in `images` that are
  // both left out, the result is an empty list, not `imageUrl`.
  const pictures = collectMediaUrls(message);
  // This is the usual way out for a plain text message, because `MessageBubble` renders this
  // component without checking for media first.
  if (!film && pictures.length === 0) return null;

  // Deleting and ordering are offered only below the assistant's media, so pictures in a question
  // are just shown. The row also appears for a film without service buttons, because it holds the
  // film's link; `MediaActionButtons` then draws nothing for the empty list.
  return (
    <div className={styles.media}>
      <div className={styles.frame}>
        {film ? <Film address={film} still={message.previewUrl} /> : <PictureGrid addresses={pictures} />}
        {isAssistant && onDeleteMedia && (
          <IconButton
            size={36}
            className={styles.delete}
            data-test-id="delete_media"
            label={t('common:delete')}
            onClick={() => onDeleteMedia(message)}
          >
            <TrashIcon size="18px" color="currentColor" />
          </IconButton>
        )}
      </div>
      {isAssistant && (film || mediaButtons.length > 0) && (
        <div className={styles.row}>
          {film && (
            <a href={film} target="_blank" rel="noopener noreferrer">
              {t('common:link')}
              <ExternalLinkIcon size="16px" color="currentColor" />
            </a>
          )}
          {onMediaButton && (
            <MediaActionButtons buttons={mediaButtons} onPress={(button) => onMediaButton(message, button)} />
          )}
        </div>
      )}
    </div>
  );
}

/**
 * The film starts without sound, and the user can turn it on with the controls. `playsInline`
 * keeps phones from switching to full screen when it plays. The still image passes the same
 * address check as the pictures.
 */
const Film = ({ address, still }: { address: string; still?: string }) => (
  <video src={address} poster={safeImageSource(still)} controls muted playsInline />
);

/** Shows small pictures. A click on a picture opens the viewer. */
function PictureGrid({ addresses }: { addresses: readonly string[] }): ReactNode {
  const { t } = useLanguage();
  const [isOpen, setIsOpen] = useState(false);
  // `data-count` stops at 6, but no picture is dropped: 3 pictures give 3, and 9 give 6 with all 9
  // drawn. The viewer is mounted only while it is open, so its state doesn't outlast closing.
  return (
    <>
      <div className={styles.pictures} data-count={Math.min(addresses.length, 6)}>
        {addresses.map((address) => (
          <button key={address} type="button" aria-label={t('image:photo')} onClick={() => setIsOpen(true)}>
            <img src={address} alt="" loading="lazy" />
          </button>
        ))}
      </div>
      {isOpen && <PictureViewer isOpen onClose={() => setIsOpen(false)} pictures={addresses} />}
    </>
  );
}
