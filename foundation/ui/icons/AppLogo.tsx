import { LogoSvg, type LogoSvgProps } from './LogoSvg';

/** The product's mark, in the text colour around it. public/logo.svg holds the same drawing. */
export function AppLogo(props: LogoSvgProps) {
  return (
    <LogoSvg size="16px" viewBox="0 0 24 24" {...props}>
      <path d="M12 13.6c-6 0-10-3.3-10-8.8a1.8 1.8 0 0 1 3.6 0c0 3.3 2.3 5.2 6.4 5.2s6.4-1.9 6.4-5.2a1.8 1.8 0 0 1 3.6 0c0 5.5-4 8.8-10 8.8Z" />
      <path d="M10.2 12.5h3.6v7.7a1.8 1.8 0 0 1-3.6 0v-7.7Z" />
      <circle cx="12" cy="4.6" r="2.4" />
    </LogoSvg>
  );
}
