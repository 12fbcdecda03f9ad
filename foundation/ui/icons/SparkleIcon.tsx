/*
 * Draws a star with four points and sides that curve inwards. Only the corners are rounded.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function SparkleIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} ends="round-joins" {...props}>
      <path d="M12 3c.9 5.2 3.8 8.1 9 9-5.2.9-8.1 3.8-9 9-.9-5.2-3.8-8.1-9-9 5.2-.9 8.1-3.8 9-9Z" />
    </LineIcon>
  );
}
