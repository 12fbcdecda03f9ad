/*
 * Draws a large star with four points and a small one at its top right. Both are subpaths of the
 * same path.
 */
import { type IconProps, LineIcon } from './LineIcon';

export function SparklesIcon(props: IconProps) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.5} ends="round-joins" {...props}>
      <path d="M10 6c.8 4.2 2.8 6.2 7 7-4.2.8-6.2 2.8-7 7-.8-4.2-2.8-6.2-7-7 4.2-.8 6.2-2.8 7-7ZM18.5 2c.4 2.1 1.4 3.1 3.5 3.5-2.1.4-3.1 1.4-3.5 3.5-.4-2.1-1.4-3.1-3.5-3.5 2.1-.4 3.1-1.4 3.5-3.5Z" />
    </LineIcon>
  );
}
