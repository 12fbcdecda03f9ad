import { useEffect, useState } from 'react';

const DOT_MS = 500;
const MOST_DOTS = 3;

/** One dot, two, three and none again, for as long as something is awaited. */
export function AnimatedDots({ isActive = true }: { isActive?: boolean }) {
  const [count, setCount] = useState(0);

  useEffect(() => {
    if (!isActive) return;
    const timer = setInterval(() => setCount((dots) => (dots + 1) % (MOST_DOTS + 1)), DOT_MS);
    return () => clearInterval(timer);
  }, [isActive]);

  // The box has no width of its own, so the text around it stays where it is.
  return (
    <span aria-hidden="true" style={{ display: 'inline-block', width: 3, whiteSpace: 'nowrap' }}>
      {'.'.repeat(count)}
    </span>
  );
}
