// The common part of most icons: size, view box and colour. Each icon adds only its shapes.
import type { CSSProperties, ReactNode } from 'react';

export interface IconProps {
  /** Width and height, such as "20px". */
  size?: string | number;
  /** Any CSS colour. If missing or empty, the default colour of icons. */
  color?: string;
  className?: string;
}

export interface LineIconProps extends IconProps {
  viewBox: string;
  /** The stroke width in units of the view box. Without a stroke width, the shapes are filled. */
  stroke?: number;
  /** Whether the strokes have round ends and corners. With "round-joins", only the corners are round. */
  ends?: 'round' | 'round-joins' | 'plain';
  style?: CSSProperties;
  children: ReactNode;
}

/** Draws an icon in one colour. The icon's shapes are lines, or filled if `stroke` is missing. */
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
