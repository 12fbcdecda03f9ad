/*
 * Draws a 14 by 14 square. An empty colour also gives the default text colour.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function AspectSquareIcon({ color, ...props }: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} ends="plain" {...props} color={color || 'var(--textColorDefault)'}>
      <rect x="5" y="5" width="14" height="14" rx="2" />
    </LineIcon>
  );
}
