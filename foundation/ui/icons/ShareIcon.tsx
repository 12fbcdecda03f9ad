/*
 * Draws an arrow that rises out of a box, whose top edge is open around the shaft.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function ShareIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <path d="M8 9H6.5A1.5 1.5 0 0 0 5 10.5v9A1.5 1.5 0 0 0 6.5 21h11a1.5 1.5 0 0 0 1.5-1.5v-9A1.5 1.5 0 0 0 17.5 9H16M12 15V3M8.5 6.5 12 3l3.5 3.5" />
    </LineIcon>
  );
}
