// Loads how many requests to the AI models the user has left. The user menu shows this number.
import { useState } from 'react';
import type { AnswersCount } from '~/foundation/api/types';
import { useAnswersCount } from '~/foundation/api/userApi';
import { HttpError } from '~/foundation/http/httpError';
import { useUserContext } from '~/foundation/shell/user';

/**
 * Returns how many requests to the AI models are left in the current period, how many extra requests (bought or given)
 * are left, and when the period ends. Until these values are loaded, the numbers are those of the user's record. Also
 * returns whether the values are being loaded, and a function that loads them.
 */
export function useRequestsLeft() {
  const { user, freeRequests, updateFreeRequest } = useUserContext();
  const { mutate, isLoading } = useAnswersCount();
  const [loaded, setLoaded] = useState<AnswersCount>();
  const recorded: AnswersCount = {
    leftAnswersCount: (user?.subscription ? user.subscription.leftAnswersCount : freeRequests) ?? 0,
    extraRequestsCount: user?.extraRequestsCount ?? 0,
    endDate: null,
  };

  const refresh = async () => {
    if (!user) return;
    const answer = await mutate();
    if (answer instanceof HttpError) return;
    setLoaded(answer);
    updateFreeRequest(answer.leftAnswersCount);
  };

  return { ...(loaded ?? recorded), isLoading, refresh };
}

/** What `useRequestsLeft` returns. */
export type RequestsLeft = ReturnType<typeof useRequestsLeft>;
