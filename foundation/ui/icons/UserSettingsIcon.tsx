/*
 * Draws a person with a small gear at the bottom right. Only the left shoulder is drawn, to leave
 * room for the gear and its eight teeth.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function UserSettingsIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 16 16" stroke={1} {...props}>
      <circle cx="6.5" cy="4.5" r="3" />
      <path d="M1.5 14c0-2.9 1.9-4.75 4.75-4.75" />
      <circle cx="11.5" cy="11.5" r="1.9" />
      <path d="M13.35 12.27L14.27 12.65M12.27 13.35L12.65 14.27M10.73 13.35L10.35 14.27M9.65 12.27L8.73 12.65M9.65 10.73L8.73 10.35M10.73 9.65L10.35 8.73M12.27 9.65L12.65 8.73M13.35 10.73L14.27 10.35" />
    </LineIcon>
  );
}
