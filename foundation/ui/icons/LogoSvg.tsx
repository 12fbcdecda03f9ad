// The common part of all logos, our own and those of other companies. `size` sets both width and height.
import type { ComponentProps } from 'react';

export type LogoSvgProps = ComponentProps<'svg'> & { size?: string | number };

/** Draws a logo. Shapes without a colour of their own get the colour of the surrounding text. */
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
