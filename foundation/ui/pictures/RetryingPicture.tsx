import { type ComponentProps, useState } from 'react';
import { useBackOnline } from '../lateParts/missingParts';

/** A picture that loads again when the browser is back online, if it has failed before. */
export function RetryingPicture({ alt, ...image }: Omit<ComponentProps<'img'>, 'onError'>) {
  const [{ isMissing, times }, setMissed] = useState({ isMissing: false, times: 0 });
  useBackOnline(() => setMissed({ isMissing: false, times: times + 1 }), isMissing);
  // The new `key` makes a new element, because browsers don't retry a failed picture in the same element.
  return <img key={times} alt={alt} {...image} onError={() => setMissed({ isMissing: true, times })} />;
}
