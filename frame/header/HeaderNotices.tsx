// The notices that greet a new user one after the other: first the free requests, then a friend's bonus.

import { Suspense, useEffect, useState } from 'react';
import type { UserRecord } from '~/foundation/api/types';
import { storageKeys } from '~/foundation/config/storageKeys';
import { lazyOverlay } from '~/foundation/ui/lazyPart';
import { isFreeLimitNoticeDue, isNewReferralUser, referralNoticeKey, takeOnce } from '~/plans/notices';

const FreeLimitModal = lazyOverlay(() => import('./FreeLimitModal'));
const ReferralBonusModal = lazyOverlay(() => import('./ReferralBonusModal'));

interface HeaderNoticesProps {
  user: UserRecord;
  isPriceListOpen: boolean;
  openPriceList: () => void;
}

export function HeaderNotices({ user, isPriceListOpen, openPriceList }: HeaderNoticesProps) {
  const [isFreeLimitOpen, setIsFreeLimitOpen] = useState(false);
  const [isReferralOpen, setIsReferralOpen] = useState(false);
  const isReferral = isNewReferralUser(user);

  useEffect(() => {
    if (isFreeLimitNoticeDue(user) && takeOnce(storageKeys.FREE_LIMIT_NOTICE_PREFIX + user.id)) {
      setIsFreeLimitOpen(true);
      return;
    }
    if (isReferral && !isFreeLimitOpen && takeOnce(referralNoticeKey(user))) setIsReferralOpen(true);
  }, [user, isReferral, isFreeLimitOpen]);

  return (
    <Suspense>
      {isFreeLimitOpen && !user.subscription && !isPriceListOpen && Boolean(user.freeRequestsLimit) && (
        <FreeLimitModal
          isOpen
          onClose={() => setIsFreeLimitOpen(false)}
          freeRequestsLimit={user.freeRequestsLimit ?? 0}
        />
      )}
      {isReferral && isReferralOpen && (
        <ReferralBonusModal
          isOpen
          onClose={() => setIsReferralOpen(false)}
          user={user}
          onActivateBonus={openPriceList}
        />
      )}
    </Suspense>
  );
}
