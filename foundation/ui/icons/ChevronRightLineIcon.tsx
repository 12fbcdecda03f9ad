/*
 * Draws a chevron that points right. `mr` sets the margin on its right side.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function ChevronRightLineIcon({ mr, ...props }: IconProps & { mr?: string | number }) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} style={{ marginRight: mr }} {...props}>
      <path d="m9.5 6 6 6-6 6" />
    </LineIcon>
  );
}
