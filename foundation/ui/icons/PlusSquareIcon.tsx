/*
 * Draws a plus sign in the middle of a square with round corners.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function PlusSquareIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <rect x="4" y="4" width="16" height="16" rx="3.5" />
      <path d="M12 8v8M8 12h8" />
    </LineIcon>
  );
}
