import { useState } from 'react';
import { safeHref, safeImageSource } from '~/foundation/format/safeHref';
import { ZoomablePicture } from '~/foundation/ui/pictures/ZoomablePicture';
import { isVideoItem, mediaAddressOf } from '../mediaActions';
import type { GalleryItem } from '../types';
import styles from './DetailMedia.module.css';

interface DetailMediaProps {
  media: GalleryItem;
  /** Told the picture's own size. */
  onMeasure: (width: number, height: number) => void;
}

/** Fades in once it is there. The one after it shows at once: a step to a neighbour never leaves the place empty. */
export function DetailMedia({ media, onMeasure }: DetailMediaProps) {
  const [isLoaded, setIsLoaded] = useState(false);
  const showNow = () => setIsLoaded(true);
  const frame = { className: styles.media, 'data-loading': !isLoaded || undefined };

  if (isVideoItem(media)) {
    return (
      <video
        {...frame}
        key={media.id}
        src={safeHref(media.videoUrl)}
        poster={safeImageSource(media.previewUrl)}
        controls
        autoPlay
        muted
        playsInline
        onLoadedData={showNow}
        onError={showNow}
      />
    );
  }
  return (
    <div {...frame}>
      <ZoomablePicture
        src={mediaAddressOf(media)}
        alt={media.prompt ?? ''}
        onLoad={({ currentTarget: { naturalWidth, naturalHeight } }) => {
          showNow();
          if (naturalWidth > 0) onMeasure(naturalWidth, naturalHeight);
        }}
        onError={showNow}
      />
    </div>
  );
}
