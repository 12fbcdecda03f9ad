/*
 * Draws an arrow that points left, with its shaft and head.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function BackArrowIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <path d="M19.5 12h-15m6-6-6 6 6 6" />
    </LineIcon>
  );
}
