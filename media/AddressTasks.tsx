import { lazy, Suspense, useState } from 'react';
import { useAddressTasks } from './takeAddressTask';

const OriginalImagesViewer = lazy(() =>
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
