import { useEffect } from 'react';
import { useNavigate } from 'react-router';
import { nativeBridge } from '~/foundation/native/nativeBridge';
import { routeForOpenedAddress } from './deepLinks';

/** When the user opens a link on a phone and the phone app handles it, shows the page that belongs to this link. */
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
