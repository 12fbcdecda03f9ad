/*
 * Draws a robot's head shaped like a speech bubble, with two antennas, two ears and two eyes.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function ChatBotIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 16 16" stroke={1} {...props}>
      <path d="M5 4.5h6a2 2 0 0 1 2 2v3a2 2 0 0 1-2 2H8.5L6 14v-2.5H5a2 2 0 0 1-2-2v-3a2 2 0 0 1 2-2Z" />
      <path d="M5.5 4.5l-1-2.5M10.5 4.5l1-2.5M1 7v2M15 7v2M6.25 7.5v1M9.75 7.5v1" />
    </LineIcon>
  );
}
