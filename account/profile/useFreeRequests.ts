import { useEffect, useState } from 'react';
import { useNavigate } from 'react-router';
import { getAnswersCount } from '~/foundation/api/userApi';
import { toHttpError } from '~/foundation/http/httpError';
import { untilAnswered } from '~/foundation/http/untilAnswered';
import { findWayOut } from '~/foundation/shell/address/wayOut';
import { useUserContext } from '~/foundation/shell/user';

/**
 * Counts the requests of a user without a plan, whose record doesn't say. False until the service has answered for the
 * first time. Should it refuse, the profile is there without their number: only a session that has ended leads away.
 */
export function useFreeRequests(): boolean {
  const navigate = useNavigate();
  const { user, updateFreeRequest } = useUserContext();
  const hasPlan = Boolean(user?.subscription);
  const [isAnswered, setIsAnswered] = useState(hasPlan);

  useEffect(() => {
    if (hasPlan) return;
    let isLeft = false;

    async function count() {
      try {
        const { leftAnswersCount } = await untilAnswered(getAnswersCount);
        if (!isLeft) updateFreeRequest(leftAnswersCount);
      } catch (failure) {
        console.error('Failed to load layout data:', failure);
        const target = toHttpError(failure).statusCode === 401 && (await findWayOut(failure));
        if (target && !isLeft) navigate(target, { replace: true });
      }
      if (!isLeft) setIsAnswered(true);
    }

    void count();
    return () => {
      isLeft = true;
    };
  }, [hasPlan, navigate, updateFreeRequest]);

  return isAnswered;
}
