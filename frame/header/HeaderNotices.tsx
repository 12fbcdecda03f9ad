// Opens two notices and the price list automatically, one after the other. The first notice tells users without a plan
// how many requests to the AI models are free, so it comes before the price list. The second is for new users who came
// through a friend's link, and offers their bonus.
import type { UserRecord } from '~/foundation/api/types';
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore } from '~/foundation/native/storage';
import { useAutoOpen } from '~/foundation/ui/controls/autoOpen';
import { lazyOverlay } from '~/foundation/ui/lateParts/lazyPart';
import { isFreeLimitNoticeDue, isNewReferralUser, referralNoticeKey, setFlagOnce } from '~/plans/notices';
import { useAutoOpenPriceList } from '~/plans/useAutoOpenPriceList';

const loadFreeLimit = () => import('./FreeLimitModal');
const loadReferral = () => import('./ReferralBonusModal');
const FreeLimitModal = lazyOverlay(loadFreeLimit);
const ReferralBonusModal = lazyOverlay(loadReferral);

const isNew = (key: string) => !localStore.getItem(key);

interface HeaderNoticesProps {
  user: UserRecord;
}

/** Opens the price list and the two notices when they are due. A link can also open the price list. */
export default function HeaderNotices({ user }: HeaderNoticesProps) {
  const freeLimitKey = storageKeys.FREE_LIMIT_NOTICE_PREFIX + user.id;
  const referralKey = referralNoticeKey(user);
  const hasFreeLimit = isFreeLimitNoticeDue(user) && Boolean(user.freeRequestsLimit);
  const isFreeLimitNew = hasFreeLimit && isNew(freeLimitKey);
  const { isOpen: isPriceListOpen, open: openPriceList } = useAutoOpenPriceList(isFreeLimitNew);
  const freeLimit = useAutoOpen(isFreeLimitNew, {
    load: loadFreeLimit,
    onSeen: () => setFlagOnce(freeLimitKey),
  });
  const referral = useAutoOpen(isNewReferralUser(user) && isNew(referralKey), {
    load: loadReferral,
    onSeen: () => setFlagOnce(referralKey),
  });

  return (
    <>
      <FreeLimitModal
        isOpen={freeLimit.isOpen && hasFreeLimit && !isPriceListOpen}
        onClose={freeLimit.close}
        freeRequestsLimit={user.freeRequestsLimit ?? 0}
      />
      <ReferralBonusModal
        isOpen={referral.isOpen}
        onClose={referral.close}
        user={user}
        onActivateBonus={openPriceList}
      />
    </>
  );
}
