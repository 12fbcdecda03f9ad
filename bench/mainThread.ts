// Reads from the browser's trace what a page's main thread did, including script, style, layout and paint.
import type { Page } from '@playwright/test';

interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  /** When the event began. All times of an event are in microseconds. */
  ts: number;
  dur?: number;
  /** The part of `dur` in which the thread ran on a processor. */
  tdur?: number;
  args: { data?: { requestId?: string; url?: string } };
}

interface Task {
  atMs: number;
  /** Processor time, without the time in which other programs kept the thread waiting. */
  ms: number;
}

interface AnswerRecord {
  /** The tasks of the page's main thread. */
  tasks: Task[];
  /** When the pieces of the first answer reached the page, in milliseconds on the same clock as a task's `atMs`. */
  arrivals: number[];
}

export const FRAME_MS = 1000 / 60;

const CATEGORIES = ['-*', 'devtools.timeline', 'disabled-by-default-devtools.timeline'];
const ANSWER_PATH = '/message/streaming';

const milliseconds = (microseconds: number) => microseconds / 1000;

export async function recordAnswer(page: Page, action: () => Promise<unknown>): Promise<AnswerRecord> {
  const browser = page.context().browser();
  if (!browser) throw new Error('This page has no browser of its own to record.');
  await browser.startTracing(page, { categories: CATEGORIES });
  await action();
  const events: TraceEvent[] = JSON.parse((await browser.stopTracing()).toString()).traceEvents;
  // The trace contains all open pages. Only the page that has sent the question is measured.
  const request = events.find(
    ({ name, args }) => name === 'ResourceSendRequest' && args.data?.url?.endsWith(ANSWER_PATH),
  );
  if (!request) throw new Error('The browser recorded no question.');
  const tasks = events
    .filter(({ name, pid, tid }) => name === 'RunTask' && pid === request.pid && tid === request.tid)
    .map(({ ts, dur = 0, tdur = dur }) => ({ atMs: milliseconds(ts), ms: milliseconds(tdur) }));
  const arrivals = events
    .filter(
      ({ name, args }) => name === 'ResourceReceivedData' && args.data?.requestId === request.args.data?.requestId,
    )
    .map(({ ts }) => milliseconds(ts));
  return { tasks, arrivals };
}

export const busyMs = (tasks: Task[], fromMs: number, toMs: number): number =>
  tasks.filter(({ atMs }) => atMs >= fromMs && atMs < toMs).reduce((sum, { ms }) => sum + ms, 0);

const LONGEST = 10;

/** Returns the mean duration of the ten longest tasks, because a single long task is often a coincidence. */
export const longestMs = (tasks: Task[]): number =>
  tasks
    .map(({ ms }) => ms)
    .sort((a, b) => b - a)
    .slice(0, LONGEST)
    .reduce((sum, ms) => sum + ms / LONGEST, 0);
