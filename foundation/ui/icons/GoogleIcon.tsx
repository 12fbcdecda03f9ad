/*
 * Draws Google's "G" from four pieces of a ring around 12, 12, with radii of 10.5 and 6.3. Each
 * piece has its own fill, so the text colour doesn't show.
 */
import { LogoSvg, type LogoSvgProps } from './LogoSvg';

export function GoogleIcon(props: LogoSvgProps) {
  return (
    <LogoSvg viewBox="0 0 24 24" {...props}>
      <path fill="#4285F4" d="M12 9.95H22.30A10.5 10.5 0 0 1 18.75 20.04L16.05 16.83A6.3 6.3 0 0 0 17.96 14.05H12Z" />
      <path fill="#34A853" d="M18.75 20.04A10.5 10.5 0 0 1 2.73 16.93L6.44 14.96A6.3 6.3 0 0 0 16.05 16.83Z" />
      <path fill="#FBBC05" d="M2.73 16.93A10.5 10.5 0 0 1 2.73 7.07L6.44 9.04A6.3 6.3 0 0 0 6.44 14.96Z" />
      <path fill="#EA4335" d="M2.73 7.07A10.5 10.5 0 0 1 19.42 4.58L16.45 7.55A6.3 6.3 0 0 0 6.44 9.04Z" />
    </LogoSvg>
  );
}
