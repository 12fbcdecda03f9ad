/*
 * Draws an upright rectangle, 10 by 18. Without a colour, it gets the default text colour.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function AspectTallIcon({ color, ...props }: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} ends="plain" {...props} color={color || 'var(--textColorDefault)'}>
      <rect x="7" y="3" width="10" height="18" rx="2" />
    </LineIcon>
  );
}
