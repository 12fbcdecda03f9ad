// Fetches what the user will probably want next while the page has nothing else to do: going offline, or a new version on
// the server, then takes nothing away.

const SETTLED_AFTER_MS = 2000;

interface Connection {
  saveData?: boolean;
  effectiveType?: string;
}

function isCostly(): boolean {
  const { connection } = navigator as Navigator & { connection?: Connection };
  return Boolean(connection && (connection.saveData || /[23]g/.test(connection.effectiveType ?? '')));
}

const idleMoment = () =>
  new Promise<unknown>((resolve) =>
    'requestIdleCallback' in window ? requestIdleCallback(resolve) : setTimeout(resolve, SETTLED_AFTER_MS),
  );

/** One after the other. Returns how to stop. What doesn't come is asked for again when it is needed. */
export function fetchWhenIdle(loads: readonly (() => Promise<unknown>)[]): () => void {
  let isStopped = false;
  async function run() {
    for (const load of loads) {
      await idleMoment();
      if (isStopped || isCostly()) return;
      await load().catch(() => {});
    }
  }
  const timer = setTimeout(run, SETTLED_AFTER_MS);
  return () => {
    isStopped = true;
    clearTimeout(timer);
  };
}
