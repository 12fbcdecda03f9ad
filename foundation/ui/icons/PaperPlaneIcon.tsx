/*
 * Draws a paper plane, moved left by 2 units: from 4.5–23.5 to 2.5–21.5, so it is centred and its
 * stroke isn't cut off.
 */
import { LineIcon, type LineIconProps } from './LineIcon';

/** The icon for Telegram. */
export function PaperPlaneIcon(props: Omit<LineIconProps, 'viewBox' | 'children'>) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <path d="M23.5 3.5 4.5 10.8l7.2 3 3 7.2 8.8-17.5ZM23.5 3.5 11.7 13.8" transform="translate(-2 0)" />
    </LineIcon>
  );
}
