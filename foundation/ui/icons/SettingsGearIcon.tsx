/*
 * Draws a six-sided nut with a round hole. Arcs in the path itself round its corners, so the plain
 * ends don't make them sharp.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function SettingsGearIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 16 16" stroke={1} ends="plain" {...props}>
      <path d="M7.25 1.93a1.5 1.5 0 0 1 1.5 0l4 2.31a1.5 1.5 0 0 1 .75 1.3v4.92a1.5 1.5 0 0 1-.75 1.3l-4 2.31a1.5 1.5 0 0 1-1.5 0l-4-2.31a1.5 1.5 0 0 1-.75-1.3V5.54a1.5 1.5 0 0 1 .75-1.3l4-2.31Z" />
      <circle cx="8" cy="8" r="2.25" />
    </LineIcon>
  );
}
