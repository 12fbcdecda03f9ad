/*
 * Draws a microphone crossed out by a diagonal line, with gaps in the capsule and the arc.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function MicrophoneOffIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <path d="M15 10V6a3 3 0 0 0-5.7-1.3M9 9v2a3 3 0 0 0 4.6 2.5M5.5 11.5a6.5 6.5 0 0 0 10.6 5M18.5 11.5c0 .9-.2 1.7-.5 2.5M12 18v3M4 4l16 16" />
    </LineIcon>
  );
}
