// Whether a function keeps pace with long texts, on a machine of any speed: one long text is compared with as much text
// in thirty-two parts.
const PARTS = 32;
const RUNS = 5;

/** With a square of the length, one text would take thirty-two times as long as its parts. */
export const LINEAR = 12;

function shortestTime(work: () => void): number {
  const times = Array.from({ length: RUNS }, () => {
    const start = performance.now();
    work();
    return performance.now() - start;
  });
  return Math.min(...times);
}

/** How many times longer the work takes for a text of this length than for its parts. */
export function timeGrowth(work: (length: number) => void, length: number): number {
  work(length);
  const inParts = shortestTime(() => {
    for (let part = 0; part < PARTS; part++) work(length / PARTS);
  });
  return shortestTime(() => work(length)) / inParts;
}
