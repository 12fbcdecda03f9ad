import { Suspense, useState } from 'react';
import { lazyOverlay } from '~/foundation/ui/lazyPart';
import { useAddressTasks } from './takeAddressTask';

const OriginalImagesViewer = lazyOverlay(() =>
  import('./viewer/OriginalImagesViewer').then((module) => ({ default: module.OriginalImagesViewer })),
);

/** For the chat page: does what a link to it asks for, and shows the picture that a link brings to a chat. */
export function AddressTasks() {
  const [address, setAddress] = useState<string>();
  useAddressTasks(setAddress);
  if (!address) return null;
  return (
    <Suspense>
      <OriginalImagesViewer isOpen onClose={() => setAddress(undefined)} images={[address]} />
    </Suspense>
  );
}
