// A hidden page is given no frames, but what it writes must be complete when the user comes back.
const LONGEST_WAIT_MS = 250;

/** Calls `write` at most once a frame, however often it is asked to. */
export function createFrameWriter(write: () => void) {
  let frame: number | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function cancel(): void {
    if (frame !== undefined) cancelAnimationFrame(frame);
    clearTimeout(timer);
    frame = undefined;
    timer = undefined;
  }

  function writeNow(): void {
    cancel();
    write();
  }

  return {
    ask(): void {
      if (timer !== undefined) return;
      frame = requestAnimationFrame(writeNow);
      timer = setTimeout(writeNow, LONGEST_WAIT_MS);
    },
    writeNow,
  };
}
