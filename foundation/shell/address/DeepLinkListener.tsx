import { useEffect } from 'react';
import { useNavigate } from 'react-router';
import { nativeBridge } from '~/foundation/native/nativeBridge';
import { routeForOpenedAddress } from './deepLinks';

/** Opens the page that belongs to a link when the phone opens this link with the application. */
export function DeepLinkListener() {
  const navigate = useNavigate();

  useEffect(
    () =>
      nativeBridge().app.onUrlOpen((url) => {
        const route = routeForOpenedAddress(url);
        if (route !== null) navigate(route);
      }),
    [navigate],
  );

  return null;
}
