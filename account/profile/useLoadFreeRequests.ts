import { useEffect, useState } from 'react';
import { getAnswersCount } from '~/foundation/api/userApi';
import { toHttpError } from '~/foundation/http/httpError';
import { retryWithBackoff } from '~/foundation/http/retryWithBackoff';
import { useErrorRedirect } from '~/foundation/shell/address/errorRedirect';
import { useUserContext } from '~/foundation/shell/user';

/**
 * Counts the requests of a user without a plan, whose record doesn't say. False until the service has answered for the
 * first time. Should it refuse, the profile is there without their number: only a session that has ended leads away.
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
