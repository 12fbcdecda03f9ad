/*
 * Draws an open eye with a round iris. Both shapes are closed, so they have no line ends.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function EyeIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} ends="plain" {...props}>
      <path d="M2.5 12C4.6 8 8 5.75 12 5.75S19.4 8 21.5 12c-2.1 4-5.5 6.25-9.5 6.25S4.6 16 2.5 12Z" />
      <circle cx="12" cy="12" r="3" />
    </LineIcon>
  );
}
