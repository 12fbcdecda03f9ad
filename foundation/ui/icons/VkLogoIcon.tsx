import { type IconProps, LineIcon } from './LineIcon';

/** The logo of VK with thin lines, like the icons beside it. */
export function VkLogoIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 25 24" stroke={1.5} {...props}>
      <path d="M4 7.25c.4 5.7 3.4 9.5 8.8 9.5v-9.5 M20.5 7.25c-.9 2.6-3.2 4.3-7.7 4.5 4 .3 6.9 2 8.2 5" />
    </LineIcon>
  );
}
