/*
 * Draws a sheet with a folded corner and two lines of text. Its outline leaves room for the clock.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function DocumentClockIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 16 16" stroke={1} {...props}>
      <path d="M7 14.5H3.5A1.5 1.5 0 0 1 2 13V3a1.5 1.5 0 0 1 1.5-1.5h5L12 5v1M8.5 1.5V5H12M4.5 7.5H7M4.5 10H6" />
      <circle cx="11.25" cy="11.25" r="3.25" />
      <path d="M11.25 9.6v1.65l1.1.8" />
    </LineIcon>
  );
}
