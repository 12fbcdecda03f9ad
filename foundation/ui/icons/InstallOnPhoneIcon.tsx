/*
 * Draws a phone with an arrow pointing down into it, through a gap in the outline.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function InstallOnPhoneIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <path d="M12 2.75H8a2 2 0 0 0-2 2v14.5a2 2 0 0 0 2 2h8a2 2 0 0 0 2-2V14M10.5 18.25h3M17 3v7.5m-3-3 3 3 3-3" />
    </LineIcon>
  );
}
