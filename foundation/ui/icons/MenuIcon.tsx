/*
 * Draws three level lines of equal length, five units from each other.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function MenuIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <path d="M4 7h16M4 12h16M4 17h16" />
    </LineIcon>
  );
}
