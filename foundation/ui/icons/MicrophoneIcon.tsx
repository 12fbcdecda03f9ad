/*
 * Draws a microphone: a capsule, the arc that holds it and a short stand.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function MicrophoneIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <rect x="9" y="3" width="6" height="11" rx="3" />
      <path d="M5.5 11.5a6.5 6.5 0 0 0 13 0M12 18v3" />
    </LineIcon>
  );
}
