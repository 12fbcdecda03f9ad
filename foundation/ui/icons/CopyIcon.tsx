/*
 * Draws two overlapping sheets. The outline of the rear one stops at the edge of the front one.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function CopyIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <rect x="9" y="9" width="11" height="11" rx="2.5" />
      <path d="M15 9V6.5A2.5 2.5 0 0 0 12.5 4h-6A2.5 2.5 0 0 0 4 6.5v6A2.5 2.5 0 0 0 6.5 15H9" />
    </LineIcon>
  );
}
