// The frame of marks (product and outside parties): takes every svg property, size for both sides.
import type { ComponentProps } from 'react';

export type LogoSvgProps = ComponentProps<'svg'> & { size?: string | number };

export function LogoSvg({ size = '1em', style, ...props }: LogoSvgProps) {
  return (
    <svg
      aria-hidden="true"
      focusable="false"
      width={size}
      height={size}
      fill="currentColor"
      style={{ flexShrink: 0, ...style }}
      {...props}
    />
  );
}
