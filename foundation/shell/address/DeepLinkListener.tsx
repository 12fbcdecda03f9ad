import { useEffect } from 'react';
import { useNavigate } from 'react-router';
import { nativeBridge } from '~/foundation/native/nativeBridge';
import { routeForOpenedAddress } from './deepLinks';

/** Follows the links that the phone opens with the application. */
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
