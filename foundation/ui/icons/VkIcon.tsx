import { type IconProps, LineIcon } from './LineIcon';

/** The logo of VK with thick lines. It is blue if no other colour is given. */
export function VkIcon({ color, ...props }: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={3.25} ends="plain" {...props} color={color || 'var(--blue900)'}>
      <path d="M3.25 7c.4 6.2 3.4 10 8.8 10V7M20 7c-.9 2.9-3.2 4.6-7.9 4.8 4.2.3 7.1 2.2 8.4 5.2" />
    </LineIcon>
  );
}
