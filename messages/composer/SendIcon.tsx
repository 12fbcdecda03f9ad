/*
 * Draws two mirrored paths that meet at y = 12, the upper one filled with a gradient that fades
 * from 0.8 to 0.4 opacity.
 */
import { useId } from 'react';
import { type IconProps, LineIcon } from '~/foundation/ui/icons/LineIcon';

/** An arrowhead of two halves. The upper half is lighter. */
export function SendIcon({ size = '36px', color = 'currentColor', className }: IconProps) {
  // Ids count for the whole page, so each icon needs its own for `url(#…)` to find its gradient.
  const light = useId();
  return (
    <LineIcon viewBox="0 0 24 24" size={size} color={color} className={className}>
      <linearGradient id={light} x1="0" y1="0" x2="1" y2="0">
        <stop stopColor="currentColor" stopOpacity="0.8" />
        <stop offset="1" stopColor="currentColor" stopOpacity="0.4" />
      </linearGradient>
      <path d="M4.6 4.1 21 12H7.4L4 5a.6.6 0 0 1 .6-.9Z" fill={`url(#${light})`} />
      <path d="M4.6 19.9 21 12H7.4L4 19a.6.6 0 0 0 .6.9Z" />
    </LineIcon>
  );
}
