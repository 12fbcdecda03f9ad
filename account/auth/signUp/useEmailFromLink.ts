import { useEffect, useEffectEvent } from 'react';
import { setQueryParams } from '~/foundation/shell/address/address';

/** Hands over the e-mail that a link to the form brings along, and takes it out of the address. */
export function useEmailFromLink(onEmail: (email: string) => void): void {
  const handOver = useEffectEvent(onEmail);
  useEffect(() => {
    const email = new URLSearchParams(window.location.search).get('email');
    if (!email) return;
    handOver(email);
    setQueryParams({ email: null });
  }, []);
}
