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

/** The user's picture, or the initials while there is none that can be shown. */
export function UserAvatar({ name, picture }: { name: string; picture?: string | null }) {
  const [brokenPicture, setBrokenPicture] = useState<string>();
  const source = safeImageSource(picture);
  return (
    <span className={styles.avatar}>
      {source && source !== brokenPicture ? (
        <img src={source} alt="" onError={() => setBrokenPicture(source)} />
      ) : (
        initialsOf(name)
      )}
    </span>
  );
}
