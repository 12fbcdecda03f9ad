import { safeImageSource } from '~/foundation/format/safeHref';
import { ChatLoader } from '~/messages/ChatLoader';
import type { ProgressConfig } from '~/messages/progress/generationTimes';
import { keyOfEntry } from '../gridEntry';
import { isVideoItem, mediaAddressOf } from '../mediaActions';
import type { GalleryItem } from '../types';
import { WholePicture } from '../viewer/WholePicture';
import styles from './ShownMedia.module.css';

/** Starts a film with its sound. If the browser refuses that, as Safari may, the film starts muted. */
function startWithSound(film: HTMLVideoElement | null): void {
  film?.play().catch(({ name }: DOMException) => {
    if (name !== 'NotAllowedError') return;
    film.muted = true;
    // Some browsers refuse this, too, for example on iPhones that save power. The user can still press "play".
    film.play().catch(() => {});
  });
}

interface ShownMediaProps {
  item: GalleryItem;
  /** Set while the film is still being made. */
  progressConfig?: ProgressConfig;
}

/** Shows the picture or film of the gallery's viewer, or the progress of an unfinished film. */
export function ShownMedia({ item, progressConfig }: ShownMediaProps) {
  if (progressConfig) {
    return (
      <div className={styles.unfinished}>
        <ChatLoader media={{ kind: 'video', id: item.id, progressConfig, createdAt: item.createdAt }} />
      </div>
    );
  }
  if (!isVideoItem(item)) return <WholePicture key={keyOfEntry(item)} item={item} />;
  return (
    // biome-ignore lint/a11y/useMediaCaption: the service makes no captions.
    <video
      key={keyOfEntry(item)}
      ref={startWithSound}
      src={mediaAddressOf(item)}
      poster={safeImageSource(item.previewUrl)}
      controls
      playsInline
    />
  );
}
