// Shows one picture, in its own size if there is room, or several pictures side by side.
import type { ReactNode } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { ExternalLinkIcon } from '../icons/ExternalLinkIcon';
import styles from './PictureRow.module.css';
import { ZoomablePicture } from './ZoomablePicture';

interface PictureRowProps {
  addresses: readonly string[];
  alt?: string;
  /** Returns the buttons that lie on a picture. */
  children?: (index: number) => ReactNode;
}

/**
 * Shows several pictures side by side, or one picture with a small link in its corner that opens the picture's file.
 */
export function PictureRow({ addresses, alt = '', children }: PictureRowProps) {
  const { t } = useLanguage();
  const [first, ...others] = addresses;
  return (
    <div className={styles.row} data-count={addresses.length}>
      {addresses.map((address, index) => (
        <div key={address} className={styles.picture}>
          <ZoomablePicture src={address} alt={alt} />
          {children?.(index)}
        </div>
      ))}
      {first && others.length === 0 && (
        <a href={first} target="_blank" rel="noopener noreferrer" className={styles.link} aria-label={t('common:link')}>
          <ExternalLinkIcon size="20px" color="currentColor" />
        </a>
      )}
    </div>
  );
}
