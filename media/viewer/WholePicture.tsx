import { useState } from 'react';
import { ZoomablePicture } from '~/foundation/ui/pictures/ZoomablePicture';
import { thumbnailOf } from '../gridEntry';
import { mediaAddressOf } from '../mediaActions';
import type { GalleryItem } from '../types';
import styles from './WholePicture.module.css';

interface WholePictureProps {
  item: GalleryItem;
  /** Told the picture's own size. */
  onMeasure?: (width: number, height: number) => void;
}

/**
 * A picture as large as its box allows. Until it comes, and if it doesn't, its small copy stands there, which the grid has
 * brought. Each item needs an element of its own: the browser goes on showing the last picture of one.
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
