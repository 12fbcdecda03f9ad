// Writes growing answers to the store, at most one per animation frame. If several answers grow at once, each frame
// writes the one that has waited longest, so that the page stays fast however many models answer.

/**
 * After this time, a timer writes the answer if no animation frame has come. A hidden page gets no animation frames,
 * but its text must be complete when the user returns.
 */
const LONGEST_WAIT_MS = 250;

/** The functions that wait for a frame. The first one has waited longest. */
const waiting = new Set<() => void>();
let frame = 0;
let timer: ReturnType<typeof setTimeout> | undefined;

function schedule(): void {
  if (timer !== undefined || waiting.size === 0) return;
  frame = requestAnimationFrame(writeNext);
  timer = setTimeout(writeNext, LONGEST_WAIT_MS);
}

function writeNext(): void {
  cancelAnimationFrame(frame);
  clearTimeout(timer);
  timer = undefined;
  for (const write of [...waiting].slice(0, document.hidden ? waiting.size : 1)) {
    waiting.delete(write);
    write();
  }
  schedule();
}

/** Returns functions that call `write` at most once per animation frame, or at once when the answer is complete. */
export function createFrameWriter(write: () => void) {
  return {
    /** Calls `write` in one of the next frames, and only once if this function is called again before that frame. */
    requestWrite() {
      waiting.add(write);
      schedule();
    },
    /** Calls `write` at once. If a call was waiting for a frame, it is cancelled. */
    finish() {
      waiting.delete(write);
      write();
    },
  };
}
