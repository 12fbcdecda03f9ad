import { useEffect, useState } from 'react';
import { useNavigate } from 'react-router';
import { getAnswersCount } from '~/foundation/api/userApi';
import { findWayOut } from '~/foundation/shell/address/wayOut';
import { useUserContext } from '~/foundation/shell/user';

/** Counts the requests of a user without a plan, whose record doesn't say. False until they are known for the first time. */
export function useFreeRequests(): boolean {
  const navigate = useNavigate();
  const { user, updateFreeRequest } = useUserContext();
  const hasPlan = Boolean(user?.subscription);
  const [isKnown, setIsKnown] = useState(hasPlan);

  useEffect(() => {
    if (hasPlan) return;
    let isLeft = false;
    getAnswersCount().then(
      ({ leftAnswersCount }) => {
        if (isLeft) return;
        updateFreeRequest(leftAnswersCount);
        setIsKnown(true);
      },
      async (failure) => {
        console.error('Failed to load layout data:', failure);
        const target = await findWayOut(failure);
        if (!isLeft) navigate(target, { replace: true });
      },
    );
    return () => {
      isLeft = true;
    };
  }, [hasPlan, navigate, updateFreeRequest]);

  return isKnown;
}
