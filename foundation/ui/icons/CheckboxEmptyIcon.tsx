/*
 * Draws an empty box. With its stroke, 15.4167 + 1.25, it is as wide as the checked one.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function CheckboxEmptyIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 20 20" stroke={1.25} ends="plain" {...props}>
      <rect x="2.29175" y="2.29163" width="15.4167" height="15.4167" rx="2.70833" />
    </LineIcon>
  );
}
