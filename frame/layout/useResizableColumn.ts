// Lets users change the width of the content column by dragging its edges. During a drag, only the CSS variable
// `--layoutWidth` changes with every frame. React gets the width with a lower priority.
import {
  type PointerEvent as ReactPointerEvent,
  startTransition,
  useCallback,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore } from '~/foundation/native/storage';
import { HAND_TREMOR } from '~/foundation/ui/accidentalPresses';
import {
  calculateDraggedWidth,
  DEFAULT_COLUMN_WIDTH,
  MAX_COLUMN_WIDTH,
  MIN_COLUMN_WIDTH,
  makeRoomForPanel,
  readStoredWidth,
} from './columnWidth';

/**
 * Returns the width of the content column, refs for the layout's elements, and the function that starts a drag of the
 * column's edge.
 */
export function useResizableColumn(min = MIN_COLUMN_WIDTH, max = MAX_COLUMN_WIDTH) {
  const frameRef = useRef<HTMLDivElement>(null);
  const paintedWidthRef = useRef(DEFAULT_COLUMN_WIDTH);
  const stopDragRef = useRef<(() => void) | null>(null);
  const [globalChatWidth, setGlobalChatWidth] = useState(DEFAULT_COLUMN_WIDTH);
  const [isResizing, setIsResizing] = useState(false);
  const { sidebarRef, sidebarElement } = useAttachedPanel();

  const paintWidth = useCallback((width: number) => {
    paintedWidthRef.current = width;
    frameRef.current?.style.setProperty('--layoutWidth', `${width}px`);
  }, []);

  useLayoutEffect(() => {
    const fitColumn = () => {
      if (stopDragRef.current) return;
      const storedWidth = readStoredWidth(localStore.getItem(storageKeys.CONTENT_WIDTH), { min, max });
      // Not `offsetWidth`, because it is rounded. The panel could then be half a pixel too narrow to show its content.
      const measurePanel = () => sidebarElement?.getBoundingClientRect().width ?? Number.POSITIVE_INFINITY;
      const width = storedWidth ?? makeRoomForPanel(paintedWidthRef.current, measurePanel(), min);
      paintWidth(width);
      setGlobalChatWidth(width);
    };
    fitColumn();
    // The window also gets another width when the user zooms the page or rotates the device.
    const onResize = () => startTransition(fitColumn);
    window.addEventListener('resize', onResize);
    return () => window.removeEventListener('resize', onResize);
  }, [sidebarElement, min, max, paintWidth]);

  useEffect(() => () => stopDragRef.current?.(), []);

  const startResizing = (event: ReactPointerEvent<HTMLElement>, fromLeftEdge: boolean) => {
    // A user who touches the column's edge usually wants to scroll, not to change the width.
    if (event.button !== 0 || event.pointerType === 'touch') return;
    event.preventDefault();
    // The edge gets all pointer events of the drag, also over embedded pages and outside the window.
    event.currentTarget.setPointerCapture(event.pointerId);

    const drag = { startWidth: globalChatWidth, startX: event.clientX, fromLeftEdge };
    let x = event.clientX;
    let frame = 0;

    const follow = () => {
      frame = 0;
      const width = calculateDraggedWidth(drag, x, { min, max });
      paintWidth(width);
      startTransition(() => setGlobalChatWidth(width));
    };
    const onMove = (move: PointerEvent) => {
      x = move.clientX;
      frame ||= requestAnimationFrame(follow);
    };
    const stop = () => {
      cancelAnimationFrame(frame);
      document.removeEventListener('pointermove', onMove);
      document.removeEventListener('pointerup', onRelease);
      document.removeEventListener('pointercancel', onRelease);
      stopDragRef.current = null;
    };
    const onRelease = (release: PointerEvent) => {
      stop();
      // A cancelled pointer event has no position, so the last known one is used.
      const width = calculateDraggedWidth(drag, release.type === 'pointerup' ? release.clientX : x, { min, max });
      paintWidth(width);
      setGlobalChatWidth(width);
      setIsResizing(false);
      // A click on the edge stores nothing. With a stored width, the column no longer makes room for the panel.
      if (Math.abs(width - drag.startWidth) > HAND_TREMOR) {
        localStore.setItem(storageKeys.CONTENT_WIDTH, String(width));
      }
    };

    stopDragRef.current?.();
    stopDragRef.current = stop;
    document.addEventListener('pointermove', onMove);
    document.addEventListener('pointerup', onRelease);
    document.addEventListener('pointercancel', onRelease);
    setIsResizing(true);
  };

  return { globalChatWidth, startResizing, sidebarRef, sidebarElement, isResizing, frameRef };
}

/**
 * Finds the panel beside the column, such as the list of chats. Each panel must get `sidebarRef` as its ref. If several
 * panels are mounted, `sidebarElement` is the one that was mounted last.
 */
function useAttachedPanel() {
  const [panels, setPanels] = useState<HTMLElement[]>([]);

  const sidebarRef = useCallback((panel: HTMLElement | null) => {
    if (!panel) return;
    setPanels((attached) => [...attached, panel]);
    return () => setPanels((attached) => attached.filter((other) => other !== panel));
  }, []);

  return { sidebarRef, sidebarElement: panels.at(-1) ?? null };
}
