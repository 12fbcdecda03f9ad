import { type IconProps, LineIcon } from './LineIcon';

/** The icon of the buttons that stop a voice recording, or the reading aloud of a message. */
export function StopIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
      <rect x="6" y="6" width="12" height="12" rx="2" />
    </LineIcon>
  );
}
