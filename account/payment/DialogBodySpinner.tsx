import { Loader } from '@mantine/core';

/** In place of a dialog's content until it is there. */
export const DialogBodySpinner = () => (
  <div style={{ display: 'grid', minHeight: 200, placeItems: 'center' }}>
    <Loader />
  </div>
);
