/*
 * Draws two links of a chain, each an open line, so that they seem to interlock.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function LinkIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <path d="M10 14a4.2 4.2 0 0 0 6.2.4l3-3a4.2 4.2 0 0 0-6-6l-1.4 1.4M14 10a4.2 4.2 0 0 0-6.2-.4l-3 3a4.2 4.2 0 0 0 6 6l1.4-1.4" />
    </LineIcon>
  );
}
