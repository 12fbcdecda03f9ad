/*
 * Draws a rocket that flies to the top right, with a round window, two fins and three lines of
 * exhaust behind it.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function RocketIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 14 14" stroke={1} {...props}>
      <path d="M12.5 1.5c.3 3.5-.8 6-4.9 8.4L4.1 6.4C6.5 2.3 9 1.2 12.5 1.5Z" />
      <circle cx="8.9" cy="5.1" r="1.1" />
      <path d="M5 5H2.9L1.4 7.2l2.7-.8M9 9v2.1l-2.2 1.5.8-2.7M3.6 10.4l-2.1 2.1M2.4 9.2l-1 1M4.8 11.6l-1 1" />
    </LineIcon>
  );
}
