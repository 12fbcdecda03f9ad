/*
 * Deals bars of random height out to the columns in turn.
 */
import { useMemo } from 'react';
import styles from './GridSkeleton.module.css';

const BARS = 15;
const MIN_HEIGHT = 150;
const MAX_HEIGHT = 350;

/**
 * The 1 makes the maximum reachable: the random part runs from 0 to 200.
 */
const randomHeight = () => MIN_HEIGHT + Math.floor(Math.random() * (MAX_HEIGHT - MIN_HEIGHT + 1));

/** Shows the outline of a masonry grid while its pictures load. */
export function GridSkeleton({ columnCount, gap }: { columnCount: number; gap: number }) {
  // Keeps the random heights between renders, or the bars would jump.
  const columns = useMemo(() => {
    const bars = Array.from({ length: BARS }, (_, place) => ({ place, height: randomHeight() }));
    // With 4 columns, column 0 gets bars 0, 4, 8 and 12.
    return Array.from({ length: columnCount }, (_, column) =>
      bars.filter(({ place }) => place % columnCount === column),
    );
  }, [columnCount]);

  return (
    <div className={styles.skeleton} style={{ gap }} aria-busy="true" data-test-id="media_grid_skeleton">
      {columns.map((bars) => (
        <div key={bars[0]?.place} style={{ gap }}>
          {bars.map(({ place, height }) => (
            <span key={place} style={{ height }} />
          ))}
        </div>
      ))}
    </div>
  );
}
