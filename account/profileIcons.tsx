// Icons of the profile page. The dialog for cancelling a plan uses some of them, too.
import { type IconProps, LineIcon } from '~/foundation/ui/icons/LineIcon';

/**
 * `props` come after the defaults, so a caller can replace the view box or the stroke width. The
 * line at y = 10 ends exactly on the frame, since 3.5 + 17 = 20.5.
 */
export const CalendarIcon = (props: IconProps) => (
  <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
    <rect x="3.5" y="5" width="17" height="15.5" rx="2.5" />
    <path d="M3.5 10h17M8 3v4M16 3v4" />
  </LineIcon>
);

/**
 * The first part is the closed outline. The open lines after it add the facets, which meet at its
 * lower tip (12, 20.5).
 */
export const GemIcon = (props: IconProps) => (
  <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
    <path d="M6.5 4h11L21.5 9.5 12 20.5 2.5 9.5ZM2.5 9.5h19M12 20.5 8 9.5 10 4M12 20.5l4-11L14 4" />
  </LineIcon>
);

/**
 * The second person is drawn only where the first doesn't cover them. Their head is an arc with
 * the same radius, 3.75, so both heads match.
 */
export const FriendsIcon = (props: IconProps) => (
  <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
    <circle cx="9" cy="8" r="3.75" />
    <path d="M2.5 19.5c.4-3.7 3-6 6.5-6s6.1 2.3 6.5 6M15.5 4.6a3.75 3.75 0 0 1 0 6.8M18 14.2c2 .9 3.25 2.8 3.5 5.3" />
  </LineIcon>
);

/** A person with a small cross, for an empty list of members. */
export const NoMembersIcon = (props: IconProps) => (
  <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
    <circle cx="10" cy="8" r="3.75" />
    <path d="M3 19.5c.4-3.7 3.2-6 7-6 1.4 0 2.7.3 3.7.9M16.5 16l4.5 4.5M21 16l-4.5 4.5" />
  </LineIcon>
);

/**
 * The triangle reaches from x = 10 to 15.75, but its centre of gravity is at about 11.9, so it
 * looks centred in the frame.
 */
export const VideoIcon = (props: IconProps) => (
  <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
    <rect x="3.5" y="3.5" width="17" height="17" rx="4" />
    <path d="M10 8.5v7l5.75-3.5Z" />
  </LineIcon>
);

/**
 * Body and top are one closed path, so no line separates them at y = 6.5.
 */
export const CameraIcon = (props: IconProps) => (
  <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
    <path d="M8.5 6.5 10 4h4l1.5 2.5H19a2 2 0 0 1 2 2V17a2 2 0 0 1-2 2H5a2 2 0 0 1-2-2V8.5a2 2 0 0 1 2-2Z" />
    <circle cx="12" cy="12.5" r="3.5" />
  </LineIcon>
);

/**
 * `color` is taken out of the props and set after them, so a missing or empty colour falls back to
 * blue.
 */
export const ArrowRightIcon = ({ color, ...props }: IconProps) => (
  <LineIcon viewBox="0 0 16 16" stroke={1.5} {...props} color={color || 'var(--blueDefault)'}>
    <path d="M2.5 8h11m-4-4 4 4-4 4" />
  </LineIcon>
);

/**
 * A filled shape without a stroke width. With `evenodd`, the check mark inside the disc becomes a
 * hole that shows the background.
 */
export const CheckCircleIcon = ({ color, ...props }: IconProps) => (
  <LineIcon viewBox="0 0 30 30" {...props} color={color || 'var(--success500)'}>
    <path
      fillRule="evenodd"
      d="M15 2.5a12.5 12.5 0 1 1 0 25 12.5 12.5 0 0 1 0-25Zm6.1 8.4a1.25 1.25 0 0 0-1.8 0l-6 6.2-2.6-2.6a1.25 1.25 0 0 0-1.8 1.8l3.5 3.4c.5.5 1.3.5 1.8 0l6.9-7a1.25 1.25 0 0 0 0-1.8Z"
    />
  </LineIcon>
);

/**
 * `evenodd` cuts out the shackle's opening and the keyhole. The shackle's radii, 5 and 3.5, leave
 * it 1.5 thick, like the lines of the outlined icons.
 */
export const LockIcon = (props: IconProps) => (
  <LineIcon viewBox="0 0 24 24" {...props}>
    <path
      fillRule="evenodd"
      d="M7 9V7a5 5 0 0 1 10 0v2h.5A2.5 2.5 0 0 1 20 11.5v7a2.5 2.5 0 0 1-2.5 2.5h-11A2.5 2.5 0 0 1 4 18.5v-7A2.5 2.5 0 0 1 6.5 9H7Zm1.5 0h7V7a3.5 3.5 0 0 0-7 0v2Zm4.25 4.5a.75.75 0 0 0-1.5 0v3a.75.75 0 0 0 1.5 0v-3Z"
    />
  </LineIcon>
);

/**
 * The path for the shoulders stays open, so no line closes the figure at the bottom.
 */
export const PersonOutlineIcon = (props: IconProps) => (
  <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
    <circle cx="12" cy="8" r="4" />
    <path d="M4.5 20c.5-4 3.5-6.5 7.5-6.5s7 2.5 7.5 6.5" />
  </LineIcon>
);
