/*
 * Draws a globe with two parallels and an ellipse for the meridians. Its colour is passed as
 * `iconColor`, not `color`.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function GlobeIcon({ size, iconColor }: Pick<IconProps, 'size'> & { iconColor?: string }) {
  return (
    <LineIcon viewBox="0 0 48 48" stroke={3} size={size} color={iconColor}>
      <circle cx="24" cy="24" r="18" />
      <ellipse cx="24" cy="24" rx="8" ry="18" />
      <path d="M7.5 17.5h33M7.5 30.5h33" />
    </LineIcon>
  );
}
