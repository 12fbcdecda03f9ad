import { useEffect, useEffectEvent } from 'react';
import { setQueryParams } from '~/foundation/shell/address/address';

/** Passes the e-mail from the link that led here to `onEmail`, and removes it from the address. */
export function useEmailFromLink(onEmail: (email: string) => void): void {
  const handOver = useEffectEvent(onEmail);
  useEffect(() => {
    const email = new URLSearchParams(window.location.search).get('email');
    if (!email) return;
    handOver(email);
    setQueryParams({ email: null });
  }, []);
}
