/*
 * Draws five upright bars of different heights, the tallest in the middle.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function SoundWaveIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <path d="M4 10v4M8 7v10M12 4v16M16 8v8M20 10.5v3" />
    </LineIcon>
  );
}
