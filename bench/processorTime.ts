// What a page costs, against a yardstick: a plain page on which the same is done. Both take turns, so that whatever else
// the machine is doing slows both alike.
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

/** Tells how many seconds of processor time the page's main thread needs: script, style, layout and paint. */
export async function createStopwatch({ page, act }: TimedAction): Promise<() => Promise<number>> {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
  return async () => {
    const before = await readMetric(session, 'TaskDuration');
    await act();
    return (await readMetric(session, 'TaskDuration')) - before;
  };
}

/** How many times the yardstick's work ours is, turn by turn. */
export async function compareProcessorTime(ours: TimedAction, yardstick: TimedAction): Promise<number[]> {
  const [timeOurs, timeYardstick] = [await createStopwatch(ours), await createStopwatch(yardstick)];
  const ratios: number[] = [];
  while (ratios.length < TURNS) ratios.push((await timeOurs()) / (await timeYardstick()));
  return ratios;
}

export const median = (values: number[]) =>
  [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;

/** Two frames: in the first the browser lays out and paints. */
export const waitForFrame = (page: Page) =>
  page.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve))));
