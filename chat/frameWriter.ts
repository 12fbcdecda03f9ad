// Growing answers are written once a frame, and of many at once only some in each: the page then keeps its pace.
// A hidden page is given no frames, but what it writes must be complete when the user comes back.
const WRITTEN_PER_FRAME = 2;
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
  for (const write of [...waiting].slice(0, document.hidden ? waiting.size : WRITTEN_PER_FRAME)) {
    waiting.delete(write);
    write();
  }
  schedule();
}

/** Calls `write` at most once a frame, however often it is asked to. */
export function createFrameWriter(write: () => void) {
  let onLast = () => {};
  const writeInTurn = () => {
    write();
    onLast();
  };
  const ask = () => {
    waiting.add(writeInTurn);
    schedule();
  };
  return {
    ask,
    /** Resolves when all has been written. */
    finish: () =>
      new Promise<void>((resolve) => {
        onLast = resolve;
        ask();
      }),
  };
}
