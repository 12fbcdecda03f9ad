import { Loader } from '@mantine/core';

/** Stands in place of a dialog's content while the content loads. */
export const DialogBodySpinner = () => (
  <div style={{ display: 'grid', minHeight: 200, placeItems: 'center' }}>
    <Loader />
  </div>
);
