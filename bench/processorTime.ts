// Compares how much processor time the same action takes on our page and on a plain page, the yardstick. Both take
// turns, so that other programs on the machine slow down both equally.
import type { CDPSession, Page } from '@playwright/test';

const TURNS = 10;

export interface TimedAction {
  page: Page;
  act: () => Promise<unknown>;
}

export async function readMetric(session: CDPSession, figure: string): Promise<number> {
  const { metrics } = await session.send('Performance.getMetrics');
  return metrics.find(({ name }) => name === figure)?.value ?? Number.NaN;
}

/**
 * Returns a function that performs the action and resolves with the processor time that the page's main thread needed
 * for script, style, layout and paint, in seconds.
 */
export async function createStopwatch({ page, act }: TimedAction): Promise<() => Promise<number>> {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
  return async () => {
    const before = await readMetric(session, 'TaskDuration');
    await act();
    return (await readMetric(session, 'TaskDuration')) - before;
  };
}

/** Returns, for each turn, our page's processor time divided by the yardstick's. */
export async function compareProcessorTime(ours: TimedAction, yardstick: TimedAction): Promise<number[]> {
  const [timeOurs, timeYardstick] = [await createStopwatch(ours), await createStopwatch(yardstick)];
  const ratios: number[] = [];
  while (ratios.length < TURNS) ratios.push((await timeOurs()) / (await timeYardstick()));
  return ratios;
}

export const median = (values: number[]) =>
  [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;

/** Waits for two frames, because the browser lays out and paints only at the end of the first one. */
export const waitForFrame = (page: Page) =>
  page.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve))));
