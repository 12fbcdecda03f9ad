/*
 * Draws two hands that shake, with the fingers as small arcs below. The 15 by 11 drawing is
 * centred in the square icon.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function HandshakeIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 15 11" stroke={1} {...props}>
      <path d="M1 2h2.4l2-.8M14 2h-2.4L9.5 1.1a1.6 1.6 0 0 0-1.5.2L5.4 3.3a.95.95 0 0 0 1.1 1.55l1.9-1.1 3.9 3.2" />
      <path d="M1 7.2h1.6l3.3 2.5a1 1 0 0 0 1.5-.2 1 1 0 0 0 1.6-.6 1 1 0 0 0 1.7-.6 1 1 0 0 0 1.6-1.1H14" />
    </LineIcon>
  );
}
