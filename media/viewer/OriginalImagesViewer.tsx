import { useEffect, useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { Lightbox } from '~/foundation/ui/pictures/Lightbox';
import styles from './OriginalImagesViewer.module.css';

interface OriginalImagesViewerProps {
  isOpen: boolean;
  onClose: () => void;
  images: readonly string[];
}

const isLandscape = (address: string) =>
  new Promise<boolean>((resolve) => {
    const picture = new Image();
    picture.onload = () => resolve(picture.naturalWidth > picture.naturalHeight);
    picture.onerror = () => resolve(false);
    picture.src = address;
  });

/**
 * Shows the photos from which a picture was or will be made: side by side, or below each other if all of them are wide.
 */
export default function OriginalImagesViewer({ isOpen, onClose, images }: OriginalImagesViewerProps) {
  const { t } = useLanguage();
  const [areAllLandscape, setAreAllLandscape] = useState(false);

  useEffect(() => {
    if (!isOpen || images.length === 0) return;
    let isCurrent = true;
    Promise.all(images.map(isLandscape)).then((answers) => {
      if (isCurrent) setAreAllLandscape(answers.every(Boolean));
    });
    return () => {
      isCurrent = false;
    };
  }, [isOpen, images]);

  return (
    <Lightbox isOpen={isOpen} onClose={onClose} label={t('image:original')} transition="pop">
      {/* biome-ignore lint/a11y/noStaticElementInteractions: a click anywhere closes the viewer, as Escape does */}
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: Escape closes the viewer, too */}
      <div className={styles.pictures} data-stacked={areAllLandscape || undefined} onClick={onClose}>
        {images.map((address, index) => (
          <img key={address} src={address} alt={`${t('image:original')} ${index + 1}`} />
        ))}
      </div>
    </Lightbox>
  );
}
