import { useState } from 'react';
import { ZoomablePicture } from '~/foundation/ui/pictures/ZoomablePicture';
import { thumbnailOf } from '../gridEntry';
import { mediaAddressOf } from '../mediaActions';
import type { GalleryItem } from '../types';
import styles from './WholePicture.module.css';

interface WholePictureProps {
  item: GalleryItem;
  /** Called with the picture's own size in pixels. */
  onMeasure?: (width: number, height: number) => void;
}

/**
 * Shows a picture as large as its box allows. The small copy from the grid stands there until the picture has loaded,
 * or if it fails to load. Each item needs its own `key`, because the browser shows an element's earlier picture until
 * the next one has loaded.
 */
export function WholePicture({ item, onMeasure }: WholePictureProps) {
  const address = mediaAddressOf(item);
  const copy = thumbnailOf(item);
  const hasCopy = copy !== undefined && copy !== address;
  const [isShown, setIsShown] = useState(false);
  const show = () => setIsShown(true);
  return (
    <div className={styles.picture} data-shown={isShown || undefined}>
      {hasCopy && <img className={styles.copy} src={copy} alt="" onError={show} />}
      <ZoomablePicture
        src={address}
        alt={item.prompt ?? ''}
        onLoad={({ currentTarget: { naturalWidth, naturalHeight } }) => {
          show();
          if (naturalWidth > 0) onMeasure?.(naturalWidth, naturalHeight);
        }}
        onError={hasCopy ? undefined : show}
      />
    </div>
  );
}
