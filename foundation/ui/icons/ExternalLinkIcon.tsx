/*
 * Draws an arrow that leaves a box at the top right, where the outline is open.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function ExternalLinkIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <path d="M13.5 4.5H19.5V10.5M19.5 4.5 11 13M10 5.5H6.5A2 2 0 0 0 4.5 7.5v10a2 2 0 0 0 2 2h10a2 2 0 0 0 2-2V14" />
    </LineIcon>
  );
}
