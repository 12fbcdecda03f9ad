// Draws the rows on screen and a few around them, however long the list is.
import { type ReactNode, useCallback, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { keepFocusIn, releaseFocus, rememberFocus } from './keptFocus';
import styles from './WindowedRows.module.css';

/** Rows above and below the screen. The window moves on by half of them, not with every row. */
const MARGIN = 12;

interface WindowedRowsProps<Row> {
  rows: readonly Row[];
  rowHeight: number;
  label: string;
  /** Comes into view whenever it becomes another one. */
  currentKey: string;
  /** A row that stays while it is out of sight, such as one that is being dragged. */
  keptKey?: string;
  children: (row: Row) => ReactNode;
  /** Lies under the rows and scrolls with them. */
  backdrop?: ReactNode;
}

export function WindowedRows<Row extends { key: string }>({
  rows,
  rowHeight,
  label,
  currentKey,
  keptKey,
  children,
  backdrop,
}: WindowedRowsProps<Row>) {
  const scroller = useRef<HTMLDivElement>(null);
  const list = useRef<HTMLUListElement>(null);
  const [start, setStart] = useState(0);
  const [visibleCount, setVisibleCount] = useState(0);
  const [focusedKey, setFocusedKey] = useState<string | null>(null);

  const measure = useCallback(() => {
    const { current } = scroller;
    if (!current) return;
    const step = MARGIN / 2;
    setStart(Math.floor(current.scrollTop / rowHeight / step) * step);
    setVisibleCount(Math.ceil(current.clientHeight / rowHeight) + step);
  }, [rowHeight]);

  useLayoutEffect(() => {
    const { current } = scroller;
    if (!current) return;
    const onScroll = () => {
      // Rows that only come into sight don't fade in.
      if (list.current) list.current.dataset.still = '';
      // Drawn in the frame of the scrolling itself, so that no gap ever shows.
      flushSync(measure);
    };
    const observer = new ResizeObserver(measure);
    observer.observe(current);
    current.addEventListener('scroll', onScroll, { passive: true });
    measure();
    return () => {
      observer.disconnect();
      current.removeEventListener('scroll', onScroll);
    };
  }, [measure]);

  useLayoutEffect(() => (list.current ? keepFocusIn(list.current) : undefined), []);

  const wasDrawn = useRef(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: other rows are what may move.
  useLayoutEffect(() => {
    if (list.current && wasDrawn.current) delete list.current.dataset.still;
    wasDrawn.current = true;
  }, [rows]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: rows that move don't take the user's place along.
  useLayoutEffect(() => {
    const { current } = scroller;
    const index = rows.findIndex(({ key }) => key === currentKey);
    if (!current || index < 0) return;
    const top = index * rowHeight;
    const isAbove = top < current.scrollTop;
    const isBelow = top + rowHeight > current.scrollTop + current.clientHeight;
    if (isAbove || isBelow) current.scrollTop = top - current.clientHeight / 2;
  }, [currentKey, rowHeight]);

  const first = Math.max(0, start - MARGIN);
  const last = start + visibleCount + MARGIN;
  const isKept = ({ key }: Row) => key === keptKey || key === focusedKey;
  const places = useMemo(() => rows.map((row, index) => ({ row, index })), [rows]);
  const drawn = places.filter(({ row, index }) => (index >= first && index < last) || isKept(row));

  return (
    <div ref={scroller} className={styles.scroller}>
      <ul
        ref={list}
        className={styles.list}
        data-still=""
        aria-label={label}
        style={{ height: rows.length * rowHeight }}
        onFocus={({ currentTarget, target }) => {
          rememberFocus(currentTarget, target);
          setFocusedKey(target.closest<HTMLElement>('[data-row]')?.dataset.row ?? null);
        }}
        onBlur={({ relatedTarget }) => {
          releaseFocus(relatedTarget);
          setFocusedKey(null);
        }}
      >
        {backdrop}
        {drawn.map(({ row, index }) => (
          <li
            key={row.key}
            data-row={row.key}
            aria-setsize={rows.length}
            aria-posinset={index + 1}
            className={styles.row}
            style={{ height: rowHeight, translate: `0 ${index * rowHeight}px` }}
          >
            {children(row)}
          </li>
        ))}
      </ul>
    </div>
  );
}
