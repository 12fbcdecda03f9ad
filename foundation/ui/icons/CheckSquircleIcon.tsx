import { type IconProps, LineIcon } from './LineIcon';

/** A check mark in a square with round corners. */
export function CheckSquircleIcon({ color, ...props }: IconProps) {
  return (
    <LineIcon viewBox="0 0 32 32" stroke={2} {...props} color={color || 'var(--success500)'}>
      <path d="M16 4c9.5 0 12 2.5 12 12s-2.5 12-12 12S4 25.5 4 16 6.5 4 16 4Z" />
      <path d="m11 16.5 3.5 3.5 7-7.5" />
    </LineIcon>
  );
}
