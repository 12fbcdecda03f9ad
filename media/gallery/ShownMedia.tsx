import { safeImageSource } from '~/foundation/format/safeHref';
import { ChatLoader } from '~/messages/ChatLoader';
import type { ProgressConfig } from '~/messages/progress/generationTimes';
import { keyOfEntry } from '../gridEntry';
import { isVideoItem, mediaAddressOf } from '../mediaActions';
import type { GalleryItem } from '../types';
import { WholePicture } from '../viewer/WholePicture';
import styles from './ShownMedia.module.css';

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
    <video
      key={keyOfEntry(item)}
      src={mediaAddressOf(item)}
      poster={safeImageSource(item.previewUrl)}
      controls
      autoPlay
      muted
      playsInline
    />
  );
}
