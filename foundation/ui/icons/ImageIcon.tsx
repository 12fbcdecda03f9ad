/*
 * Draws a framed picture with a sun and mountains. Its view box is wider than high, 24 by 20.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function ImageIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 20" stroke={1.5} {...props}>
      <rect x="2" y="2" width="20" height="16" rx="2.5" />
      <circle cx="8" cy="7" r="1.75" />
      <path d="m2.5 15.5 5-4.5 3.5 3 5-5 5.5 5" />
    </LineIcon>
  );
}
