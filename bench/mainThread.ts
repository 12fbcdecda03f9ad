// What a page's main thread did, from the browser's own record of its tasks: script, style, layout and paint alike.
import type { Page } from '@playwright/test';

interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  /** All times in microseconds. */
  ts: number;
  dur?: number;
  /** The part of `dur` in which the thread had a processor. */
  tdur?: number;
  args: { name?: string; data?: { requestId?: string; url?: string } };
}

interface Task {
  atMs: number;
  /** Processor time: what other programs on the machine take doesn't count. */
  ms: number;
}

interface MainThreadRecord {
  tasks: Task[];
  /** When the pieces of an answer reached the page. */
  arrivalsOf: (path: string) => number[];
}

export const FRAME_MS = 1000 / 60;

const CATEGORIES = ['-*', 'devtools.timeline', 'disabled-by-default-devtools.timeline'];

const milliseconds = (microseconds: number) => microseconds / 1000;

/** A page has a process of its own; a former one may still be there. */
function findPageTasks(events: TraceEvent[]): TraceEvent[] {
  const threads = events.filter(({ name, args }) => name === 'thread_name' && args.name === 'CrRendererMain');
  const candidates = threads.map(({ pid, tid }) =>
    events.filter((event) => event.name === 'RunTask' && event.pid === pid && event.tid === tid),
  );
  return candidates.sort((a, b) => b.length - a.length)[0] ?? [];
}

export async function recordMainThread(page: Page, action: () => Promise<unknown>): Promise<MainThreadRecord> {
  const browser = page.context().browser();
  if (!browser) throw new Error('This page has no browser of its own to record.');
  await browser.startTracing(page, { categories: CATEGORIES });
  await action();
  const events: TraceEvent[] = JSON.parse((await browser.stopTracing()).toString()).traceEvents;
  const tasks = findPageTasks(events).map(({ ts, dur = 0, tdur = dur }) => ({
    atMs: milliseconds(ts),
    ms: milliseconds(tdur),
  }));
  if (tasks.length === 0) throw new Error('The browser recorded no task of the page.');

  const arrivalsOf = (path: string) => {
    const request = events.find(({ name, args }) => name === 'ResourceSendRequest' && args.data?.url?.endsWith(path));
    return events
      .filter(
        ({ name, args }) => name === 'ResourceReceivedData' && args.data?.requestId === request?.args.data?.requestId,
      )
      .map(({ ts }) => milliseconds(ts));
  };
  return { tasks, arrivalsOf };
}

export const busyMs = (tasks: Task[], fromMs = 0, toMs = Number.POSITIVE_INFINITY): number =>
  tasks.filter(({ atMs }) => atMs >= fromMs && atMs < toMs).reduce((sum, { ms }) => sum + ms, 0);

export const longestMs = (tasks: Task[]): number => tasks.reduce((longest, { ms }) => Math.max(longest, ms), 0);
