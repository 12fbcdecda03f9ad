/*
 * Draws a loudspeaker with two sound waves, the outer one longer than the inner.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function SpeakerIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <path d="M4 9.5v5h3.5L12 18.5v-13L7.5 9.5H4ZM15.5 9a4.2 4.2 0 0 1 0 6M18 6.5a7.8 7.8 0 0 1 0 11" />
    </LineIcon>
  );
}
