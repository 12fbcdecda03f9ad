// The icons of the chat list's actions and folders, drawn on the same grid as the icons in `CategoryDrawing.tsx`.
import { type IconProps, LineIcon } from '~/foundation/ui/icons/LineIcon';

/**
 * Path data by icon name, in a square of 24 by 24 units. `ListIcon` puts each string into a single
 * path, so an icon of several strokes starts each one with its own "M": `pin` begins with a line
 * from (9, 4) to (15, 4) and ends with one from (12, 14.5) down to 20.
 */
const drawings = {
  newChat:
    'M11.5 4.5H7a2.5 2.5 0 0 0-2.5 2.5v10A2.5 2.5 0 0 0 7 19.5h10a2.5 2.5 0 0 0 2.5-2.5v-4.5M17.8 3.7a1.8 1.8 0 0 1 2.5 2.5L13 13.5l-3.3.8.8-3.3 7.3-7.3Z',
  folder:
    'M3.5 7a1.5 1.5 0 0 1 1.5-1.5h4.5l2 2.5H19a1.5 1.5 0 0 1 1.5 1.5v7.5a1.5 1.5 0 0 1-1.5 1.5H5A1.5 1.5 0 0 1 3.5 17V7Z',
  folderOpen:
    'M3.5 17.5V7A1.5 1.5 0 0 1 5 5.5h4.5l2 2.5h6A1.5 1.5 0 0 1 19 9.5V11M3.5 17.5 6.2 11.9a1.5 1.5 0 0 1 1.4-.9h13.4l-2.7 6.6a1.5 1.5 0 0 1-1.4.9H5a1.5 1.5 0 0 1-1.5-1Z',
  folderPlus:
    'M20.5 11V9.5A1.5 1.5 0 0 0 19 8h-7.5l-2-2.5H5A1.5 1.5 0 0 0 3.5 7v10A1.5 1.5 0 0 0 5 18.5h7M18 13.5v6M15 16.5h6',
  pin: 'M9 4h6M10 4v5.5L7 13v1.5h10V13l-3-3.5V4M12 14.5V20',
  rename: 'M16.3 4.7a2 2 0 0 1 3 3L8.5 18.5l-4 1 1-4L16.3 4.7ZM14 7l3 3',
  share: 'M12 15V3.5M8 7l4-3.5L16 7M5 12.5V18a2 2 0 0 0 2 2h10a2 2 0 0 0 2-2v-5.5',
  trash:
    'M4.5 7h15M9.5 7V4.5h5V7M6.5 7l.8 11.2A1.5 1.5 0 0 0 8.8 19.5h6.4a1.5 1.5 0 0 0 1.5-1.3L17.5 7M10.2 10.5v5.5M13.8 10.5v5.5',
  select: 'M20.5 12a8.5 8.5 0 1 1-17 0 8.5 8.5 0 0 1 17 0ZM8.5 12.3l2.4 2.4 4.6-5',
  funnel: 'M4.5 5h15v1.8l-5.6 6v4.9l-3.8 1.8v-6.7l-5.6-6V5Z',
  robot:
    'M6.5 8h11A2.5 2.5 0 0 1 20 10.5v6a2.5 2.5 0 0 1-2.5 2.5h-11A2.5 2.5 0 0 1 4 16.5v-6A2.5 2.5 0 0 1 6.5 8ZM12 8V4.5M9 12.5v1.5M15 12.5v1.5',
} as const;

/**
 * Taken from the keys above, so a new drawing becomes a valid name by itself, and a misspelled one
 * fails the type check.
 */
type ListIconName = keyof typeof drawings;

interface ListIconProps extends IconProps {
  name: ListIconName;
}

/** Shows one of the icons that the chat list uses for its actions and folders. */
export function ListIcon({ name, ...icon }: ListIconProps) {
  // The caller's props are spread last, so they replace the defaults before them. `currentColor`
  // takes the text colour of the surrounding element.
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.6} color="currentColor" {...icon}>
      <path d={drawings[name]} />
    </LineIcon>
  );
}
