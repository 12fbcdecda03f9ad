/*
 * Draws a chevron that points up, as one line without a shaft.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function ChevronUpIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <path d="m6 14.5 6-6 6 6" />
    </LineIcon>
  );
}
