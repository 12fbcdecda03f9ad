// Loads the business account with its members each time the user opens the profile's tab that shows the members.
import { useCallback, useEffect, useRef, useState } from 'react';
import { type BusinessAccount, useBusinessAccount } from '~/foundation/api/userApi';
import { HttpError } from '~/foundation/http/httpError';
import { useBackOnline } from '~/foundation/ui/lateParts/missingParts';
import type { RequestLimit } from './businessLimit';

/** Returns the owner's business account with its members, and functions that refresh this data after a change. */
export function useManagedAccounts(ownerId: number | undefined) {
  const { mutate } = useBusinessAccount();
  const [account, setAccount] = useState<BusinessAccount>();
  const lastLoad = useRef(0);

  const refetchBusiness = useCallback(async () => {
    if (ownerId === undefined) return;
    const load = ++lastLoad.current;
    const answer = await mutate(ownerId);
    if (load === lastLoad.current && !(answer instanceof HttpError)) setAccount(answer);
  }, [ownerId, mutate]);

  useEffect(() => {
    refetchBusiness();
  }, [refetchBusiness]);
  useBackOnline(refetchBusiness, !account);

  const updateUserBusinessLimit = (userId: number, limitRequest: RequestLimit) => {
    setAccount(
      (held) =>
        held && {
          ...held,
          secondUsers: held.secondUsers?.map((member) =>
            member.secondUserId === userId ? { ...member, limitRequest } : member,
          ),
        },
    );
    // The new limit changes how many requests this member can still use, so the members are loaded again.
    refetchBusiness();
  };

  return { account, refetchBusiness, updateUserBusinessLimit };
}
