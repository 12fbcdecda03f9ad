/*
 * Draws three dots in a column. No stroke is given, so LineIcon fills them.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function DotsVerticalIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" {...props}>
      <circle cx="12" cy="5.5" r="1.5" />
      <circle cx="12" cy="12" r="1.5" />
      <circle cx="12" cy="18.5" r="1.5" />
    </LineIcon>
  );
}
