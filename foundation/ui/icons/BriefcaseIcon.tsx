/*
 * Draws a briefcase with handle, seam and clasp. The 15 by 13 view box is centred in the square
 * icon.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function BriefcaseIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 15 13" stroke={1} {...props}>
      <rect x="1" y="3.5" width="13" height="8.5" rx="1.5" />
      <path d="M5 3.5V2a1 1 0 0 1 1-1h3a1 1 0 0 1 1 1v1.5M1 6.5c4.2 2 8.8 2 13 0M7.5 7.2v1.6" />
    </LineIcon>
  );
}
