import type { ComponentProps, CSSProperties } from 'react';
import styles from './IconButton.module.css';

interface IconButtonProps extends Omit<ComponentProps<'button'>, 'aria-label' | 'style'> {
  /** Its name for screen readers, and the tooltip unless `title` says something else. */
  label: string;
  /** The side of its square in pixels; without it 32, and 40 on phones. */
  size?: 24 | 28 | 32 | 36 | 40 | 44;
}

/** A button that shows only an icon. What looks different somewhere is said by a class of that place. */
export const IconButton = ({ label, size, className = '', ...others }: IconButtonProps) => (
  <button
    type="button"
    title={label}
    {...others}
    aria-label={label}
    className={`${styles.button} ${className}`}
    style={size && ({ '--side': `${size}px` } as CSSProperties)}
  />
);
