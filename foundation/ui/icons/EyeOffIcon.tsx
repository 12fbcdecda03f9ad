/*
 * Draws an eye crossed out by a diagonal line. Its outline has gaps where the line passes through.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function EyeOffIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <path d="M9.9 6a9.7 9.7 0 0 1 2.1-.25c4 0 7.4 2.25 9.5 6.25-.7 1.35-1.55 2.5-2.55 3.45M6.3 7.6C4.7 8.7 3.4 10.2 2.5 12c2.1 4 5.5 6.25 9.5 6.25 1.6 0 3.1-.35 4.5-1.05M9.9 9.9a3 3 0 0 0 4.2 4.2M4 4l16 16" />
    </LineIcon>
  );
}
