// The profile's tab about a shared business plan. The owner manages the members, and a member can leave.
import { Skeleton } from '@mantine/core';
import { useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { isBusinessOwner } from '~/plans/plans';
import { isBusinessMember } from '../../profileApi';
import AddEmployeesModal from './AddEmployeesModal';
import styles from './BusinessMembers.module.css';
import { BusinessUsersTable } from './BusinessUsersTable';
import { ManagedAccount } from './ManagedAccount';
import { useManagedAccounts } from './useManagedAccounts';

/**
 * Shows the members of a business plan to its owner. A member sees that the owner manages their account, and can leave
 * the plan.
 */
export default function BusinessMembers() {
  const { user } = useUserContext();
  const { account, refetchBusiness, updateUserBusinessLimit } = useManagedAccounts(user?.subscription?.userId);
  const [isInviting, setIsInviting] = useState(false);

  if (!user) return null;
  return (
    <>
      {isBusinessMember(user) && (
        <ManagedAccount ownerEmail={account?.mainUserEmail} isOwnerInactive={user.isManagedByBusiness} />
      )}
      {isBusinessOwner(user) && !account && <BusinessUsersSkeleton />}
      {isBusinessOwner(user) && account && (
        <>
          <BusinessUsersTable
            members={account.secondUsers ?? []}
            maxLimit={user.subscription?.leftAnswersCount}
            refetchBusiness={refetchBusiness}
            updateUserBusinessLimit={updateUserBusinessLimit}
            onInvite={() => setIsInviting(true)}
          />
          <AddEmployeesModal isOpen={isInviting} onClose={() => setIsInviting(false)} onInvited={refetchBusiness} />
        </>
      )}
    </>
  );
}

function BusinessUsersSkeleton() {
  const { t } = useLanguage();
  return (
    <div role="status" aria-label={t('profile:business_dependent_users')}>
      <div className={styles.skeletonHead}>
        <Skeleton height={28} className={styles.skeletonTitle} />
        <Skeleton height={40} className={styles.skeletonButton} />
      </div>
      <Skeleton height={120} radius={12} />
    </div>
  );
}
