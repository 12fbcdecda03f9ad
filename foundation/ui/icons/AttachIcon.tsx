/*
 * Draws a slanted paper clip as one unbroken line that winds inwards.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function AttachIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <path d="m20 11.5-8.1 8.1a5 5 0 0 1-7.1-7.1l8.3-8.3a3.3 3.3 0 0 1 4.7 4.7l-8.2 8.2a1.7 1.7 0 0 1-2.4-2.4l7.6-7.6" />
    </LineIcon>
  );
}
