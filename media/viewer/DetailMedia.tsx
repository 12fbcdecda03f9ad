/*
 * Shows one gallery item as a film or as a picture, in a box that takes the item's aspect ratio.
 * Both branches are keyed by the entry, so a step to another item mounts a new element and no
 * playback or loading state carries over.
 */
import { safeHref, safeImageSource } from '~/foundation/format/safeHref';
import { parseAspectRatio } from '../aspectRatio';
import { keyOfEntry } from '../gridEntry';
import { isVideoItem } from '../mediaActions';
import type { GalleryItem } from '../types';
import styles from './DetailMedia.module.css';
import { WholePicture } from './WholePicture';

interface DetailMediaProps {
  media: GalleryItem;
  /** Called with a picture's own size in pixels. Not called for films. */
  onMeasure: (width: number, height: number) => void;
}

/** Shows the picture or film of `MediaDetailDialog`. */
export function DetailMedia({ media, onMeasure }: DetailMediaProps) {
  // The film is muted because browsers commonly refuse to start one with sound by itself.
  return (
    <div className={styles.media} style={{ aspectRatio: parseAspectRatio(media.aspectRatio) }}>
      {isVideoItem(media) ? (
        <video
          key={keyOfEntry(media)}
          src={safeHref(media.videoUrl)}
          poster={safeImageSource(media.previewUrl)}
          controls
          autoPlay
          muted
          playsInline
        />
      ) : (
        <WholePicture key={keyOfEntry(media)} item={media} onMeasure={onMeasure} />
      )}
    </div>
  );
}
