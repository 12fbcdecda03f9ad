/*
 * Draws a video camera. The lens is an open line that ends at the body's edge.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function VideoCameraIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <rect x="2.5" y="6" width="13" height="12" rx="2.5" />
      <path d="m15.5 10.5 6-3v9l-6-3" />
    </LineIcon>
  );
}
