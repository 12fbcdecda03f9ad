/*
 * Draws the sort direction with the bars alone: the arrow points down in both cases. Size and
 * other icon props go through to `LineIcon`.
 */
import { type IconProps, LineIcon } from '~/foundation/ui/icons/LineIcon';

interface SortIconProps extends IconProps {
  isDescending: boolean;
}

/** An arrow beside bars that become shorter or longer. */
export function SortIcon({ isDescending, ...others }: SortIconProps) {
  // From top to bottom, at heights 4, 8, 12 and 16. The lengths must differ, because they are also
  // the React keys.
  const bars = isDescending ? [10, 8, 5, 3] : [3, 5, 8, 10];
  return (
    <LineIcon viewBox="0 0 20 20" stroke={1.5} {...others}>
      <path d="M4 3.5v13M1.5 14 4 16.5 6.5 14" />
      {bars.map((length, place) => (
        <path key={length} d={`M9 ${4 + place * 4}h${length}`} />
      ))}
    </LineIcon>
  );
}
