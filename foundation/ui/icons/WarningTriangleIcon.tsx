/*
 * Draws an exclamation mark in a rounded triangle; without a `color`, the choice is left to
 * `LineIcon`.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function WarningTriangleIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <path d="M10.3 4.2 2.9 17a2 2 0 0 0 1.7 3h14.8a2 2 0 0 0 1.7-3L13.7 4.2a2 2 0 0 0-3.4 0ZM12 9v4.5M12 16.75v.01" />
    </LineIcon>
  );
}
