/*
 * Draws two arrows, the upper one pointing right and the lower one left.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function SwapIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <path d="M4 9h14.5M15 5.5 18.5 9 15 12.5M20 15H5.5M9 11.5 5.5 15 9 18.5" />
    </LineIcon>
  );
}
