import { useState } from 'react';
import { safeImageSource } from '~/foundation/format/safeHref';
import styles from './menu.module.css';

const initialsOf = (name: string): string =>
  name
    .split(/\s+/)
    .slice(0, 2)
    .map((word) => [...word][0] ?? '')
    .join('')
    .toUpperCase();

interface UserAvatarProps {
  /** The CSS class of the avatar. By default, the avatar is small and round. */
  className?: string;
  name: string;
  picture?: string | null;
}

/** Shows the user's picture, or their initials if there is no picture that can be shown. */
export function UserAvatar({ className = styles.avatar, name, picture }: UserAvatarProps) {
  const [brokenPicture, setBrokenPicture] = useState<string>();
  const source = safeImageSource(picture);
  return (
    <span className={className}>
      {source && source !== brokenPicture ? (
        <img src={source} alt="" onError={() => setBrokenPicture(source)} />
      ) : (
        initialsOf(name)
      )}
    </span>
  );
}
