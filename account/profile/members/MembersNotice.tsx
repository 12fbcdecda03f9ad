// Invites the owner of a business plan to add members, if there are none. Opens automatically, once in each browser.
import { useEffect, useState } from 'react';
import { useBusinessAccount } from '~/foundation/api/userApi';
import { storageKeys } from '~/foundation/config/storageKeys';
import { HttpError } from '~/foundation/http/httpError';
import { localStore } from '~/foundation/native/storage';
import { useLanguage } from '~/foundation/shell/language';
import { userStore } from '~/foundation/shell/user';
import { useAutoOpen } from '~/foundation/ui/controls/autoOpen';
import { lazyOverlay } from '~/foundation/ui/lateParts/lazyPart';
import { isBusinessOwner } from '~/plans/plans';

const load = () => import('./AddEmployeesModal');
const AddEmployeesModal = lazyOverlay(load);

const mayRemind = () => localStore.getItem(storageKeys.IS_ADD_USERS_NOTICE_SHOWN) !== 'false';
const remindNoMore = () => localStore.setItem(storageKeys.IS_ADD_USERS_NOTICE_SHOWN, 'false');

/** Opens the invitation dialog automatically, once, for the owner of a business plan without members. */
export function MembersNotice() {
  const { t } = useLanguage();
  const ownerId = userStore(({ user }) => (isBusinessOwner(user) ? user?.id : undefined));
  const { mutate: loadBusiness } = useBusinessAccount();
  const [isAlone, setIsAlone] = useState(false);
  const { isOpen, close } = useAutoOpen(isAlone, { load, onSeen: remindNoMore });

  useEffect(() => {
    if (ownerId === undefined || !mayRemind()) return;
    loadBusiness(ownerId).then((account) => {
      if (!(account instanceof HttpError)) setIsAlone(account.secondUsers?.length === 0);
    });
  }, [ownerId, loadBusiness]);
  return (
    <AddEmployeesModal
      isOpen={isOpen}
      onClose={close}
      footerText={<small style={{ alignSelf: 'start' }}>{t('common:you_can_do_this_in_profile')}</small>}
    />
  );
}
