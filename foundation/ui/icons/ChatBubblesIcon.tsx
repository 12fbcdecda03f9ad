/*
 * Draws two speech bubbles. The front one holds two lines of text, and the rear one's outline
 * stops where it is covered.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function ChatBubblesIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 16 16" stroke={1} {...props}>
      <path d="M3 1.5h7A1.5 1.5 0 0 1 11.5 3v4A1.5 1.5 0 0 1 10 8.5H5.5L3 10.75V8.5A1.5 1.5 0 0 1 1.5 7V3A1.5 1.5 0 0 1 3 1.5Z" />
      <path d="M13.5 5.5a1 1 0 0 1 1 1V11a1.5 1.5 0 0 1-1.5 1.5v2l-2.5-2h-3A1.5 1.5 0 0 1 6 11M4 4h5M4 6h3" />
    </LineIcon>
  );
}
