import type { UserRecord } from '~/foundation/api/types';
import { pollUntilFound } from '~/foundation/http/lostResponse';
import { refetchUser } from './user';

/**
 * Loads the account every few seconds until `isDone` returns true, but at most `times` times, by default for about a
 * minute. Resolves with false if `isDone` never returned true. Finds out whether the service has made a change although
 * its response was lost.
 */
export async function pollAccountUntil(isDone: (user: UserRecord) => boolean, times?: number): Promise<boolean> {
  const look = async () => {
    const user = await refetchUser();
    return (user && isDone(user)) || undefined;
  };
  return (await pollUntilFound(look, { times })) ?? false;
}
