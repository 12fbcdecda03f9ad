/*
 * Draws an "i" in a circle. Its dot is a 0.01-long line with round ends.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function InfoIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <path d="M12 3.5a8.5 8.5 0 1 1 0 17 8.5 8.5 0 0 1 0-17M12 11v5M12 7.8v.01" />
    </LineIcon>
  );
}
