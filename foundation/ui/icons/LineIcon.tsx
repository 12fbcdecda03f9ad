// The shared frame of the icon set: size, view box and colour. Each icon adds only its drawing.
import type { CSSProperties, ReactNode } from 'react';

export interface IconProps {
  /** Width and height, such as "20px". */
  size?: string | number;
  /** Any CSS colour; the icon's own colour token when absent or empty. */
  color?: string;
  className?: string;
}

interface LineIconProps extends IconProps {
  viewBox: string;
  /** Stroke width in view-box units; without one the drawing is filled. */
  stroke?: number;
  /** Ends and corners of the strokes. */
  ends?: 'round' | 'round-joins' | 'plain';
  style?: CSSProperties;
  children: ReactNode;
}

export function LineIcon({
  size = '24px',
  color,
  className,
  viewBox,
  stroke,
  ends = 'round',
  style,
  children,
}: LineIconProps) {
  return (
    <svg
      aria-hidden="true"
      focusable="false"
      className={className}
      width={size}
      height={size}
      viewBox={viewBox}
      fill={stroke ? 'none' : 'currentColor'}
      stroke={stroke ? 'currentColor' : undefined}
      strokeWidth={stroke}
      strokeLinejoin={stroke && ends !== 'plain' ? 'round' : undefined}
      strokeLinecap={stroke && ends === 'round' ? 'round' : undefined}
      style={{ flexShrink: 0, color: color || 'var(--neutralsLight)', ...style }}
    >
      {children}
    </svg>
  );
}
