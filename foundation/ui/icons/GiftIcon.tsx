/*
 * Draws a gift box with lid, ribbon and bow. The stroke of 3 in 32 units is thicker than 1.5 in
 * 24.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function GiftIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 32 32" stroke={3} {...props}>
      <rect x="4" y="9.5" width="24" height="6.5" rx="1.5" />
      <path d="M6.5 16v9.5a2.5 2.5 0 0 0 2.5 2.5h14a2.5 2.5 0 0 0 2.5-2.5V16M16 9.5V28" />
      <path d="M16 9.5C14.8 6 12.6 3.8 10.3 4 7.2 4.3 7 9 10.5 9.5M16 9.5C17.2 6 19.4 3.8 21.7 4c3.1.3 3.3 5-.2 5.5" />
    </LineIcon>
  );
}
