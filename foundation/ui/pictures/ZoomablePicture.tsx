// A picture that fills the window when the user clicks it.
import { type ComponentProps, useState } from 'react';
import { Controlled as Zoom } from 'react-medium-image-zoom';
import 'react-medium-image-zoom/dist/styles.css';
import { useCloseOnBack } from '~/foundation/shell/dialogHistory';
import { useLanguage } from '~/foundation/shell/language';
import styles from './ZoomablePicture.module.css';

/** Tells whether an enlarged picture covers the window now. */
export const isPictureZoomed = (): boolean => document.querySelector('[data-rmiz-modal][open]') !== null;

/** A picture that a click enlarges to the size of the window. */
export function ZoomablePicture({ alt, ...image }: ComponentProps<'img'>) {
  const { t } = useLanguage();
  const [isZoomed, setIsZoomed] = useState(false);
  useCloseOnBack(isZoomed, () => setIsZoomed(false));
  return (
    <Zoom
      isZoomed={isZoomed}
      onZoomChange={setIsZoomed}
      zoomMargin={16}
      classDialog={styles.zoomed}
      a11yNameButtonZoom={t('chat:expand')}
      a11yNameButtonUnzoom={t('chat:collapse')}
    >
      <img alt={alt} {...image} />
    </Zoom>
  );
}
