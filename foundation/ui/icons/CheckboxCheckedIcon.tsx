/*
 * Draws a white check mark on a filled square in the brand colour. The colour comes after the
 * props, so callers can't change it.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function CheckboxCheckedIcon(props: Omit<IconProps, 'color'>) {
  return (
    <LineIcon viewBox="0 0 20 20" stroke={1.25} {...props} color="var(--white01)">
      <rect
        x="1.66675"
        y="1.66663"
        width="16.6667"
        height="16.6667"
        rx="3.33333"
        stroke="none"
        style={{ fill: 'var(--brand500)' }}
      />
      <path d="m6.25 10.25 2.5 2.5 5-5.5" />
    </LineIcon>
  );
}
