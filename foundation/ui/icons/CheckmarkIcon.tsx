/*
 * Draws a bare check mark with a thick stroke of 2.5 units.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function CheckmarkIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={2.5} {...props}>
      <path d="m5 12.5 4.5 4.5L19 7.5" />
    </LineIcon>
  );
}
