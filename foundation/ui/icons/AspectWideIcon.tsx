/*
 * Draws a lying rectangle, 18 by 10. Without a colour, it gets the default text colour.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function AspectWideIcon({ color, ...props }: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} ends="plain" {...props} color={color || 'var(--textColorDefault)'}>
      <rect x="3" y="7" width="18" height="10" rx="2" />
    </LineIcon>
  );
}
