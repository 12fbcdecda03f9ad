import { useEffect, useState } from 'react';
import styles from './AnimatedDots.module.css';

const DOT_MS = 500;
const MOST_DOTS = 3;

/** Shows one, two, three and no dots in turn, while the user waits. */
export function AnimatedDots({ isActive = true }: { isActive?: boolean }) {
  const [count, setCount] = useState(0);

  useEffect(() => {
    if (!isActive) return;
    const timer = setInterval(() => setCount((dots) => (dots + 1) % (MOST_DOTS + 1)), DOT_MS);
    return () => clearInterval(timer);
  }, [isActive]);

  return (
    <span aria-hidden="true" className={styles.dots}>
      {'.'.repeat(count)}
    </span>
  );
}
