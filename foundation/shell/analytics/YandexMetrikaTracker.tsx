import { type ReactNode, useEffect } from 'react';
import { useLocation } from 'react-router';
import { startMetrika, ymHit } from './metrika';

/** Counts a hit for the first page and for every address that follows. */
export function YandexMetrikaTracker({ children }: { children?: ReactNode }) {
  const { pathname, search } = useLocation();

  useEffect(() => {
    startMetrika();
    ymHit(pathname + search);
  }, [pathname, search]);

  return children;
}
