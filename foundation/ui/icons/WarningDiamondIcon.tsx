/*
 * Draws an exclamation mark in a square turned on its corner, red if `color` is missing or empty.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function WarningDiamondIcon({ color, ...props }: IconProps) {
  return (
    <LineIcon viewBox="0 0 32 32" stroke={3} {...props} color={color || 'var(--red500)'}>
      <rect x="7" y="7" width="18" height="18" rx="3" transform="rotate(45 16 16)" />
      <path d="M16 10.5v6M16 21.25v.01" />
    </LineIcon>
  );
}
