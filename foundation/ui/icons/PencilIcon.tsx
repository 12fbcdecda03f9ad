/*
 * Draws a slanted pencil with its tip at the bottom left and a line across the shaft.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function PencilIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <path d="M4.5 19.5l1-4L16.3 4.7a1.6 1.6 0 0 1 2.3 0l.7.7a1.6 1.6 0 0 1 0 2.3L8.5 18.5l-4 1ZM14 7l3 3" />
    </LineIcon>
  );
}
