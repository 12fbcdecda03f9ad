/*
 * Draws a sun: a circle with eight short rays, four along the axes and four on the diagonals.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function SunIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <circle cx="12" cy="12" r="4" />
      <path d="M12 3v1.5M12 19.5V21M3 12h1.5M19.5 12H21M5.64 5.64 6.7 6.7M17.3 17.3l1.06 1.06M5.64 18.36 6.7 17.3M17.3 6.7l1.06-1.06" />
    </LineIcon>
  );
}
