/*
 * Draws a person: a round head above an arc for the shoulders.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function UserIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 16 16" stroke={1} {...props}>
      <circle cx="8" cy="5" r="3" />
      <path d="M2.5 14c.4-3 2.6-4.75 5.5-4.75S13.1 11 13.5 14" />
    </LineIcon>
  );
}
