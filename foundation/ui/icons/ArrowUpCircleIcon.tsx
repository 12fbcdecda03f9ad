/*
 * Draws an arrow that points up, inside a circle of radius 9.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function ArrowUpCircleIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <circle cx="12" cy="12" r="9" />
      <path d="M12 16V8m-3.5 3.5L12 8l3.5 3.5" />
    </LineIcon>
  );
}
