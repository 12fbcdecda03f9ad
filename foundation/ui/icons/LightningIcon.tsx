/*
 * Draws a flash of lightning as one closed outline, not filled in.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function LightningIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <path d="M13.5 2.75 4.75 13.5h6L10 21.25 18.75 10.5h-6l.75-7.75Z" />
    </LineIcon>
  );
}
