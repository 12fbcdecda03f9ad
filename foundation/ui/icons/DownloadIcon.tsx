/*
 * Draws an arrow that points down into an open tray with round corners.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function DownloadIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <path d="M12 4v11m-4.5-4.5L12 15l4.5-4.5M4 16.5v1A2.5 2.5 0 0 0 6.5 20h11a2.5 2.5 0 0 0 2.5-2.5v-1" />
    </LineIcon>
  );
}
