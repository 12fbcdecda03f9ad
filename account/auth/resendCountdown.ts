import { useCallback, useEffect, useRef, useState } from 'react';

const WAIT_SECONDS = 30;
const TICK_MS = 1000;

/** Calls `onTick` each second with the seconds left, from 30 to 0. Resolves at 0, or when the signal aborts it. */
export function startResendCountdown(onTick: (secondsLeft: number) => void, signal?: AbortSignal): Promise<void> {
  return new Promise((resolve) => {
    let secondsLeft = WAIT_SECONDS;
    onTick(secondsLeft);
    const timer = setInterval(() => {
      secondsLeft -= 1;
      onTick(secondsLeft);
      if (secondsLeft === 0) stop();
    }, TICK_MS);

    function stop() {
      clearInterval(timer);
      signal?.removeEventListener('abort', stop);
      resolve();
    }
    signal?.addEventListener('abort', stop);
  });
}

/**
 * Returns a function that starts the countdown until the user can request another e-mail or code, and the seconds that
 * are left. The countdown stops when the component unmounts.
 */
export function useResendCountdown() {
  const [secondsLeft, setSecondsLeft] = useState(0);
  const running = useRef<AbortController>(null);

  useEffect(() => () => running.current?.abort(), []);

  const start = useCallback(() => {
    running.current?.abort();
    running.current = new AbortController();
    void startResendCountdown(setSecondsLeft, running.current.signal);
  }, []);

  return { secondsLeft, isWaiting: secondsLeft > 0, start };
}
