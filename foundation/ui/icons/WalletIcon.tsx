/*
 * Draws a wallet in outline; `props` come after the defaults, so a caller can replace the stroke
 * width.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function WalletIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <path d="M18 8V6.5A2.5 2.5 0 0 0 15.5 4H6a2 2 0 0 0 0 4h12.5A2.5 2.5 0 0 1 21 10.5v7a2.5 2.5 0 0 1-2.5 2.5h-12A2.5 2.5 0 0 1 4 17.5V6" />
      <path d="M16.5 14h.01" />
    </LineIcon>
  );
}
