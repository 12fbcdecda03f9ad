/*
 * Draws a cross from two diagonal lines of the same length.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function CloseIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <path d="m6 6 12 12M18 6 6 18" />
    </LineIcon>
  );
}
