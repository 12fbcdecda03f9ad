/*
 * Draws the Yandex letter as one filled path, in which `evenodd` leaves the inner outline open as
 * a hole.
 */
import { LogoSvg, type LogoSvgProps } from './LogoSvg';

export function YandexIcon(props: LogoSvgProps) {
  return (
    <LogoSvg viewBox="0 0 40 40" {...props}>
      <path
        fill="#FC3F1D"
        fillRule="evenodd"
        d="M27 7.5h-6.2c-5.4 0-9 3.2-9 8 0 3.7 1.9 6 5.2 7.7l-5.9 9.3h5.2l5.5-8.6h.7v8.6H27v-25Zm-4.5 4v8.8h-1.4c-3 0-4.7-1.7-4.7-4.7 0-2.7 1.8-4.1 4.7-4.1h1.4Z"
      />
    </LogoSvg>
  );
}
