// Whether a function keeps pace with long texts, on a machine of any speed and however busy: the processor's own time
// for one long text is compared with that for as much text in thirty-two parts.
const PARTS = 32;
const ENOUGH_MICROSECONDS = 30_000;

/** With a square of the length, one text would take thirty-two times as long as its parts. */
export const MAX_LINEAR_GROWTH = 12;

/** With the system's share: some systems only guess which of the two a moment belongs to. */
function processorTime(work: () => void): number {
  const before = process.cpuUsage();
  work();
  const { user, system } = process.cpuUsage(before);
  return user + system;
}

const ROUNDS = 3;

function measure(work: (length: number) => void, length: number): number {
  let inParts = 0;
  let whole = 0;
  while (inParts < ENOUGH_MICROSECONDS) {
    inParts += processorTime(() => {
      for (let part = 0; part < PARTS; part++) work(length / PARTS);
    });
    whole += processorTime(() => work(length));
  }
  return whole / inParts;
}

/**
 * How many times longer the work takes for a text of this length than for its parts. The process also tidies its memory,
 * which may fall on either side: a square shows in every round.
 */
export function measureTimeGrowth(work: (length: number) => void, length: number): number {
  work(length);
  let growth = Number.POSITIVE_INFINITY;
  for (let round = 0; round < ROUNDS && growth >= MAX_LINEAR_GROWTH; round++)
    growth = Math.min(growth, measure(work, length));
  return growth;
}
