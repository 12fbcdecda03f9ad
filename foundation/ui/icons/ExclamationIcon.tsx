/*
 * Draws an exclamation mark. Round line ends turn its 0.01-long stroke into the dot.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function ExclamationIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={2.5} {...props}>
      <path d="M12 5v9M12 18.5v.01" />
    </LineIcon>
  );
}
