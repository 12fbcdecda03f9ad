/*
 * Draws a bell as a closed outline, with an open arc below for the clapper.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function BellIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <path d="M6 10a6 6 0 0 1 12 0c0 4.5 1.6 5.9 2.2 6.75H3.8C4.4 15.9 6 14.5 6 10ZM10 19.75a2.1 2.1 0 0 0 4 0" />
    </LineIcon>
  );
}
