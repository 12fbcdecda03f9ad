/*
 * Draws a closed envelope. Only the corners are round, so the flap's ends stay flat.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function MailIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} ends="round-joins" {...props}>
      <rect x="3" y="5" width="18" height="14" rx="2.5" />
      <path d="m3.5 7.25 8.5 6 8.5-6" />
    </LineIcon>
  );
}
