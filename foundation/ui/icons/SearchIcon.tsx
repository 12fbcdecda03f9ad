/*
 * Draws a magnifying glass with its handle at the bottom right.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function SearchIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <circle cx="11" cy="11" r="6.5" />
      <path d="m16 16 4 4" />
    </LineIcon>
  );
}
