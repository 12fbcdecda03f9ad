/*
 * Draws a slanted key with a round head and two teeth on its shaft.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function KeyIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <circle cx="8" cy="16" r="4.25" />
      <path d="M11 13 20 4M16.25 7.75l3 3M13.25 10.75l2 2" />
    </LineIcon>
  );
}
