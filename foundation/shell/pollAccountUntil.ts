import type { UserRecord } from '~/foundation/api/types';
import { pollUntilFound } from '~/foundation/http/lostResponse';
import { refetchUser, userStore } from './user';

/** For a change whose answer got lost: resolves with whether the account comes to show it. */
export async function pollAccountUntil(isDone: (user: UserRecord) => boolean, times?: number): Promise<boolean> {
  const look = async () => {
    await refetchUser();
    const { user } = userStore.getState();
    return (user !== null && isDone(user)) || undefined;
  };
  return (await pollUntilFound(look, { times })) ?? false;
}
