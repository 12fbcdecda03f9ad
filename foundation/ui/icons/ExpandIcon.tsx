/*
 * Draws two diagonal arrows that point away from each other, into opposite corners.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function ExpandIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <path d="M14 4h6v6M20 4l-7 7M10 20H4v-6M4 20l7-7" />
    </LineIcon>
  );
}
