/*
 * Draws two diagonal arrows that point at each other in the middle.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function CollapseIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <path d="M13 5v6h6M20 4l-7 7M11 19v-6H5M4 20l7-7" />
    </LineIcon>
  );
}
