import { type ComponentProps, useState } from 'react';
import { useBackOnline } from '../lateParts/missingParts';

/** A picture that was missed for want of a line is asked for again when that is back. */
export function RetryingPicture({ alt, ...image }: Omit<ComponentProps<'img'>, 'onError'>) {
  const [{ isMissing, times }, setMissed] = useState({ isMissing: false, times: 0 });
  useBackOnline(() => setMissed({ isMissing: false, times: times + 1 }), isMissing);
  // The browser asks only once for each element.
  return <img key={times} alt={alt} {...image} onError={() => setMissed({ isMissing: true, times })} />;
}
