import { type IconProps, LineIcon } from './LineIcon';

/** A star, filled if the item is one of the user's favourites. */
export function StarIcon({ isFilled = false, ...props }: IconProps & { isFilled?: boolean }) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <path
        fill={isFilled ? 'currentColor' : undefined}
        d="m12 3.8 2.5 5.2 5.7.8-4.1 4 1 5.7-5.1-2.7-5.1 2.7 1-5.7-4.1-4 5.7-.8L12 3.8Z"
      />
    </LineIcon>
  );
}
