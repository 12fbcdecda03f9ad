import { useEffect, useEffectEvent } from 'react';
import { setQueryParams } from '~/foundation/shell/address/address';

/** If the URL of the page has a parameter `email`, passes its value to `onEmail` and removes it from the URL. */
export function useEmailFromLink(onEmail: (email: string) => void): void {
  const handOver = useEffectEvent(onEmail);
  useEffect(() => {
    const email = new URLSearchParams(window.location.search).get('email');
    if (!email) return;
    handOver(email);
    setQueryParams({ email: null });
  }, []);
}
