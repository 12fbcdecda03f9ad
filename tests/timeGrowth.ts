// Measures whether a function stays fast with long texts. Compares the processor time for one long text with the time
// for the same amount of text in 32 parts, so the result doesn't depend on how fast or busy the machine is.
const PARTS = 32;
const ENOUGH_MICROSECONDS = 30_000;

/** The growth of a function must stay below this. It is 32 if the time grows with the square of the text's length. */
export const MAX_LINEAR_GROWTH = 12;

/** Adds user and system time, because some systems only estimate how the time is divided between the two. */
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
 * Returns how many times longer the work takes for a text of this length than for its parts. Uses the best of several
 * rounds, because garbage collection can slow down either side. Quadratic growth shows in every round.
 */
export function measureTimeGrowth(work: (length: number) => void, length: number): number {
  work(length);
  let growth = Number.POSITIVE_INFINITY;
  for (let round = 0; round < ROUNDS && growth >= MAX_LINEAR_GROWTH; round++)
    growth = Math.min(growth, measure(work, length));
  return growth;
}
