/*
 * Draws a bin with a lid and a handle, and two upright grooves on its front.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function TrashIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <path d="M4.5 7h15M9.5 7V4.5h5V7M6.5 7l.8 12a1.5 1.5 0 0 0 1.5 1.4h6.4a1.5 1.5 0 0 0 1.5-1.4l.8-12M10 11v5.5M14 11v5.5" />
    </LineIcon>
  );
}
