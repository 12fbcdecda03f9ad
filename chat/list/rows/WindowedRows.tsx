// Renders only the visible rows and a few around them, so that long lists stay fast.
import { type ReactNode, useCallback, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { forgetFocus, keepFocusIn, rememberFocus } from './keptFocus';
import type { ListRow } from './listRows';
import styles from './WindowedRows.module.css';

/**
 * How many rows are rendered above and below the visible ones. The rendered range moves in steps of half this number of
 * rows, so that the list isn't rendered again for each row that scrolls by.
 */
const MARGIN = 12;

interface WindowedRowsProps<Row> {
  rows: readonly Row[];
  rowHeight: number;
  label: string;
  /** The key of the open chat's row. When the key changes, the list scrolls to this row unless it is visible. */
  currentKey: string;
  /** The key of a row that is rendered even while it is out of sight, because the user is dragging it. */
  keptKey?: string;
  children: (row: Row) => ReactNode;
  /** An element behind the rows that scrolls with them. */
  backdrop?: ReactNode;
}

/** Shows a list that can be long. Only the rows near the visible ones are rendered. */
export function WindowedRows<Row extends Pick<ListRow, 'key' | 'folderId'>>({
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
      // Only rows that are new in the list fade in, not those that are scrolled into view.
      if (list.current) list.current.dataset.still = '';
      // Renders in the same frame as the scrolling, otherwise a gap without rows would be visible.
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
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs for each change of `rows`, to animate it.
  useLayoutEffect(() => {
    if (list.current && wasDrawn.current) delete list.current.dataset.still;
    wasDrawn.current = true;
  }, [rows]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a change of the rows must not scroll the list.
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
    // A dragged chat can be dropped on a whole row, and below the last row, which is outside of folders.
    <div ref={scroller} className={styles.scroller} data-folder-id={0}>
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
          forgetFocus(relatedTarget);
          setFocusedKey(null);
        }}
      >
        {backdrop}
        {drawn.map(({ row, index }) => (
          <li
            key={row.key}
            data-row={row.key}
            data-folder-id={row.folderId}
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
