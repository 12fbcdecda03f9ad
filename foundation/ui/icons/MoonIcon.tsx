/*
 * Draws a crescent moon from a large outer arc and a smaller inner one.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function MoonIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <path d="M20 14.2A8.25 8.25 0 1 1 9.8 4 6.75 6.75 0 0 0 20 14.2Z" />
    </LineIcon>
  );
}
