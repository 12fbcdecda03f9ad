// The service dates what it makes by its own clock, and the device's may be hours off.
let aheadMs: number | undefined;

export function readServiceClock({ headers }: Response): void {
  const time = Date.parse(headers.get('Date') ?? '');
  if (!Number.isNaN(time)) aheadMs = time - Date.now();
}

/** How far the service's clock is ahead of the device's. Nothing where it isn't told, as to pages of another host. */
export const serviceAheadMs = (): number | undefined => aheadMs;
