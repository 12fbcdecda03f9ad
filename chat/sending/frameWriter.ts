// Growing answers are written at most once a frame. Of several, each frame takes the one that has waited longest: the
// page keeps its pace, however many models answer at once.
// A hidden page is given no frames, but what it writes must be complete when the user comes back.
const LONGEST_WAIT_MS = 250;

/** In the order in which they asked. */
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

export function createFrameWriter(write: () => void) {
  return {
    /** Calls `write` soon, once however often it was asked to. */
    requestWrite() {
      waiting.add(write);
      schedule();
    },
    /** Writes what is left. */
    finish() {
      waiting.delete(write);
      write();
    },
  };
}
