// A picture that a press shows as large as the window allows.
import type { ComponentProps } from 'react';
import Zoom from 'react-medium-image-zoom';
import 'react-medium-image-zoom/dist/styles.css';
import { useLanguage } from '~/foundation/shell/language';
import styles from './ZoomablePicture.module.css';

export const isPictureZoomed = (): boolean => document.querySelector('[data-rmiz-modal][open]') !== null;

export function ZoomablePicture({ alt, ...image }: ComponentProps<'img'>) {
  const { t } = useLanguage();
  return (
    <Zoom
      zoomMargin={16}
      classDialog={styles.zoomed}
      a11yNameButtonZoom={t('chat:expand')}
      a11yNameButtonUnzoom={t('chat:collapse')}
    >
      <img alt={alt} {...image} />
    </Zoom>
  );
}
