/*
 * Draws an arrow that points down, with a shaft and two barbs.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function ArrowDownIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <path d="M12 5v14M6 13l6 6 6-6" />
    </LineIcon>
  );
}
