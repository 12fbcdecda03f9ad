import { type ReactNode, useEffect } from 'react';
import { useLocation } from 'react-router';
import { startMetrika, ymHit } from './metrika';

/** Reports a hit to Yandex Metrika for the first page, and each time the address changes. */
export function YandexMetrikaTracker({ children }: { children?: ReactNode }) {
  const { pathname, search } = useLocation();

  useEffect(() => {
    startMetrika();
    ymHit(pathname + search);
  }, [pathname, search]);

  return children;
}
