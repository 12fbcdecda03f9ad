// @vitest-environment jsdom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useResizableColumn } from './useResizableColumn';

const WINDOW_WIDTH = 1300;

/**
 * Prints the hook's state as one text, such as `850 none resizing`, so that a test can check the
 * width, the panel and the drag together.
 */
function Page({ panels }: { panels: string[] }) {
  const { globalChatWidth, startResizing, sidebarRef, sidebarElement, isResizing, frameRef } = useResizableColumn();
  return (
    <div ref={frameRef} data-testid="frame">
      <output>{`${globalChatWidth} ${sidebarElement?.id ?? 'none'}${isResizing ? ' resizing' : ''}`}</output>
      <div data-testid="edge" onPointerDown={(event) => startResizing(event, false)} />
      {panels.map((id) => (
        <aside key={id} id={id} ref={sidebarRef} />
      ))}
    </div>
  );
}

/**
 * An `output` element has the role `status` by default.
 */
const shown = () => screen.getByRole('status').textContent;
const paintedWidth = () => screen.getByTestId('frame').style.getPropertyValue('--layoutWidth');

// jsdom calculates no layout, so the panel's width is derived from the painted column width. At
// 850 px, a panel gets (1300 - 850 - 80) / 2 = 185 px.
beforeEach(() => {
  // As in the real layout, the panels share the space beside the column, which is 850 px wide at first.
  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockImplementation(
    () => new DOMRect(0, 0, (WINDOW_WIDTH - (Number.parseInt(paintedWidth(), 10) || 850) - 80) / 2, 0),
  );
  // jsdom lacks this method, and `startResizing` calls it at the start of a drag.
  HTMLElement.prototype.setPointerCapture = () => {};
});
afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
  // The hook reads the stored width when it mounts, so a leftover value would change the next
  // test.
  localStorage.clear();
});

// The panel has 185 px and needs 250, so the column gives up 2 × 65 px and becomes 720 px wide.
test('the column makes room for a panel that appears, without storing it', () => {
  const { rerender } = render(<Page panels={[]} />);
  expect(shown()).toBe('850 none');
  rerender(<Page panels={['chats']} />);
  expect(shown()).toBe('720 chats');
  expect(paintedWidth()).toBe('720px');
  expect(localStorage.length).toBe(0);
});

// At 1000 px, the panel gets only 110 px, but a stored width skips `makeRoomForPanel`.
test('a stored width is kept, however little room it leaves', () => {
  localStorage.setItem('default_width', '1000');
  render(<Page panels={['chats']} />);
  expect(shown()).toBe('1000 chats');
});

// The pointer moves by 2 px, which must not exceed `HAND_TREMOR`.
test('a click on the edge stores no width, even if the hand trembles', () => {
  render(<Page panels={[]} />);
  fireEvent.pointerDown(screen.getByTestId('edge'), { clientX: 1000, button: 0 });
  fireEvent.pointerUp(document, { clientX: 1002 });
  expect(localStorage.length).toBe(0);
});

// Removes first the panel that was mounted earlier, then the one that was mounted later. In both
// cases `news` must be left as the measured panel.
test('after one panel is removed, the remaining one counts', () => {
  const { rerender } = render(<Page panels={['chats', 'news']} />);
  expect(shown()).toContain('news');
  rerender(<Page panels={['news']} />);
  expect(shown()).toContain('news');
  rerender(<Page panels={['news', 'chats']} />);
  rerender(<Page panels={['news']} />);
  expect(shown()).toContain('news');
});

test('a drag changes the width once per frame, and stores the last width', () => {
  const frames: FrameRequestCallback[] = [];
  // Collects the callbacks instead of running them. `push` returns the new length, 1, which serves
  // as a truthy frame id, so the second move requests no further frame.
  vi.stubGlobal('requestAnimationFrame', (frame: FrameRequestCallback) => frames.push(frame));
  render(<Page panels={[]} />);

  fireEvent.pointerDown(screen.getByTestId('edge'), { clientX: 1000, button: 0 });
  expect(shown()).toContain('resizing');
  fireEvent.pointerMove(document, { clientX: 1010 });
  fireEvent.pointerMove(document, { clientX: 1040 });
  expect(frames).toHaveLength(1);
  // The frame uses the latest position, 1040, not the one that requested it: 850 + 40 = 890.
  act(() => frames[0]?.(0));
  expect(paintedWidth()).toBe('890px');

  // The release counts at once, without another frame: 850 + 50 = 900.
  fireEvent.pointerUp(document, { clientX: 1050 });
  expect(shown()).toBe('900 none');
  expect(localStorage.getItem('default_width')).toBe('900');

  // The listeners are gone after the release, so this move must request no frame.
  fireEvent.pointerMove(document, { clientX: 1200 });
  expect(frames).toHaveLength(1);
  // `restoreAllMocks` doesn't undo `stubGlobal`, so the stub is removed here.
  vi.unstubAllGlobals();
});
