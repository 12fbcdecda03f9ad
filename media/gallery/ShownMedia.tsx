import { safeImageSource } from '~/foundation/format/safeHref';
import { ZoomablePicture } from '~/foundation/ui/pictures/ZoomablePicture';
import { ChatLoader } from '~/messages/ChatLoader';
import type { ProgressConfig } from '~/messages/progress/generationTimes';
import { isVideoItem, mediaAddressOf } from '../mediaActions';
import type { GalleryItem } from '../types';
import styles from './ShownMedia.module.css';

interface ShownMediaProps {
  item: GalleryItem;
  /** Given while the film is still being made. */
  progressConfig?: ProgressConfig;
}

export function ShownMedia({ item, progressConfig }: ShownMediaProps) {
  const address = mediaAddressOf(item);
  if (progressConfig) {
    return (
      <div className={styles.unfinished}>
        <ChatLoader media={{ kind: 'video', id: item.id, progressConfig, createdAt: item.createdAt }} />
      </div>
    );
  }
  if (!isVideoItem(item)) return <ZoomablePicture src={address} alt={item.prompt ?? ''} />;
  return (
    <video
      key={item.id}
      src={address}
      poster={safeImageSource(item.previewUrl)}
      controls
      autoPlay
      muted
      loop
      playsInline
    />
  );
}
