/*
 * Draws two curved arrows that chase each other around a circle, for loading again.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function RefreshIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <path d="M20 11A8 8 0 0 0 5.8 7L4 9M4 4.5V9h4.5M4 13a8 8 0 0 0 14.2 4l1.8-2M20 19.5V15h-4.5" />
    </LineIcon>
  );
}
