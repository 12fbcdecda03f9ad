/*
 * Draws an upright phone with a short line near the bottom of its screen.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function SmartphoneIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 16 16" stroke={1} {...props}>
      <rect x="4" y="1.5" width="8" height="13" rx="1.75" />
      <path d="M7.25 12.5h1.5" />
    </LineIcon>
  );
}
