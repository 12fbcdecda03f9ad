// A clock with which whole days pass in milliseconds: it jumps from one timer to the next.
interface Timer {
  at: number;
  run: () => void;
  everyMs?: number;
}

export type Clock = ReturnType<typeof createClock>;

/** Resolves when all work that has been started is done, so that the clock can move on. */
const untilQuiet = () => new Promise((resolve) => setImmediate(resolve));

export function createClock(begin: number) {
  let now = begin;
  let lastId = 0;

  /** Creates the timers of one owner, such as a page. `end` removes them all. */
  function createTimers() {
    const timers = new Map<number, Timer>();
    const add = (timer: Timer): number => {
      lastId += 1;
      timers.set(lastId, timer);
      return lastId;
    };
    const clear = (id?: number): void => void timers.delete(id ?? 0);
    const own = {
      timers,
      setTimeout: (run: () => void, ms = 0) => add({ at: now + Math.max(1, ms), run }),
      setInterval: (run: () => void, everyMs: number) => add({ at: now + everyMs, run, everyMs }),
      clearTimeout: clear,
      clearInterval: clear,
      end: () => void owners.delete(own),
    };
    owners.add(own);
    return own;
  }

  const owners = new Set<ReturnType<typeof createTimers>>();

  function findNext(until: number) {
    let next: { id: number; timer: Timer; timers: Map<number, Timer> } | undefined;
    for (const { timers } of owners) {
      for (const [id, timer] of timers) {
        const isSooner = !next || timer.at < next.timer.at || (timer.at === next.timer.at && id < next.id);
        if (timer.at <= until && isSooner) next = { id, timer, timers };
      }
    }
    return next;
  }

  async function pass(ms: number): Promise<void> {
    const until = now + ms;
    await untilQuiet();
    for (let next = findNext(until); next; next = findNext(until)) {
      const { id, timer, timers } = next;
      now = Math.max(now, timer.at);
      if (timer.everyMs) timer.at += timer.everyMs;
      else timers.delete(id);
      timer.run();
      await untilQuiet();
    }
    now = until;
  }

  class ClockDate extends Date {
    constructor(...given: [] | [number | string]) {
      super(...((given.length > 0 ? given : [now]) as [number]));
    }
    static override now = () => now;
  }

  return { now: () => now, pass, createTimers, Date: ClockDate };
}
