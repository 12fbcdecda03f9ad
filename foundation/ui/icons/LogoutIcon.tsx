/*
 * Draws an arrow that leaves a door frame to the right, its open side.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function LogoutIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 16 16" stroke={1} {...props}>
      <path d="M6.5 14h-3A1.5 1.5 0 0 1 2 12.5v-9A1.5 1.5 0 0 1 3.5 2h3M6 8h8m-3-3 3 3-3 3" />
    </LineIcon>
  );
}
