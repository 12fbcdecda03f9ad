import type { ComponentProps, CSSProperties } from 'react';
import styles from './IconButton.module.css';

interface IconButtonProps extends Omit<ComponentProps<'button'>, 'aria-label' | 'style'> {
  /** The button's name for screen readers. Also the tooltip, unless `title` is set. */
  label: string;
  /** Width and height in pixels. The default is 32, and 40 on narrow screens. */
  size?: 24 | 28 | 32 | 36 | 40 | 44;
}

/** A button that shows only an icon. Pass a `className` to change the look of a single button. */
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
