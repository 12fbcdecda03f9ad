import { useEffect, useState } from 'react';
import { getAnswersCount } from '~/foundation/api/userApi';
import { toHttpError } from '~/foundation/http/httpError';
import { retryWithBackoff } from '~/foundation/http/retryWithBackoff';
import { useErrorRedirect } from '~/foundation/shell/address/errorRedirect';
import { useUserContext } from '~/foundation/shell/user';

/**
 * Loads the number of requests that a user without a plan has left, because the user's record doesn't contain it.
 * Returns false while the number loads. If that fails, the profile opens without the number. But if the session has
 * ended, the sign-in page opens.
 */
export function useLoadFreeRequests(): boolean {
  const leave = useErrorRedirect();
  const { user, updateFreeRequest } = useUserContext();
  const hasPlan = Boolean(user?.subscription);
  const [isAnswered, setIsAnswered] = useState(hasPlan);

  useEffect(() => {
    if (hasPlan) return;
    let isLeft = false;

    async function count() {
      try {
        const { leftAnswersCount } = await retryWithBackoff(getAnswersCount);
        if (!isLeft) updateFreeRequest(leftAnswersCount);
      } catch (failure) {
        console.error('Failed to load layout data:', failure);
        if (toHttpError(failure).statusCode === 401) await leave(failure);
      }
      if (!isLeft) setIsAnswered(true);
    }

    void count();
    return () => {
      isLeft = true;
    };
  }, [hasPlan, leave, updateFreeRequest]);

  return isAnswered;
}
