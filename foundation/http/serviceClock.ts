// Compares the service's clock with the device's, which may be wrong by hours. The service dates pictures, films and
// messages by its own clock.
let aheadMs: number | undefined;

/** Compares the date of a response with the device's clock, and remembers the difference. */
export function readServiceClock({ headers }: Response): void {
  const time = Date.parse(headers.get('Date') ?? '');
  if (!Number.isNaN(time)) aheadMs = time - Date.now();
}

/**
 * Returns how far the service's clock is ahead of the device's. Undefined if no response had a readable date, as in
 * the phone app, because browsers hide the date of responses from another host.
 */
export const serviceAheadMs = (): number | undefined => aheadMs;
