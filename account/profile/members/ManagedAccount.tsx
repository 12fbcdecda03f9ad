import { Loader } from '@mantine/core';
import { useState } from 'react';
import { getAnswersCount } from '~/foundation/api/userApi';
import { HttpError } from '~/foundation/http/httpError';
import { useLanguage } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { ConfirmModal } from '~/foundation/ui/controls/ConfirmModal';
import { Markup } from '~/foundation/ui/Markup';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { skipGreetings } from '~/plans/notices';
import { useLeaveBusiness } from '../../profileApi';
import styles from './ManagedAccount.module.css';

interface ManagedAccountProps {
  /** Missing until the business account has been loaded. */
  ownerEmail: string | undefined;
  /** True if the owner's plan has ended, but this user is still a member. */
  isOwnerInactive: boolean;
}

/** Tells a member who manages their account, and lets them leave the business. */
export function ManagedAccount({ ownerEmail, isOwnerInactive }: ManagedAccountProps) {
  const { t } = useLanguage();
  const { user, updateFreeRequest, refetchUser } = useUserContext();
  const { mutate: leaveBusiness, isLoading } = useLeaveBusiness();
  const [isConfirming, setIsConfirming] = useState(false);

  async function leave() {
    const answer = await leaveBusiness();
    if (answer instanceof HttpError) {
      toastFailure(answer);
      return;
    }
    // Without the business plan, the user has free requests, and the page shows how many. So the number is loaded
    // before `refetchUser`, which removes the business plan from the page.
    const own = await getAnswersCount().catch(() => undefined);
    if (own) updateFreeRequest(own.leftAnswersCount);
    if (user) skipGreetings(user);
    await refetchUser();
    toasts.successToast(t('admin:success_save'));
  }

  return (
    <div className={styles.block}>
      {isOwnerInactive ? (
        <p>{t('profile:account_under_managed_business')}</p>
      ) : (
        <p>
          <Markup of="profile:account_under_user" values={{ email: ownerEmail ?? '' }} />
          {!ownerEmail && <Loader size="sm" />}
        </p>
      )}
      <AppButton loading={isLoading} onClick={() => setIsConfirming(true)}>
        {t('profile:leave_from_business')}
      </AppButton>
      <ConfirmModal
        isOpen={isConfirming}
        onClose={() => setIsConfirming(false)}
        onConfirm={leave}
        title={t('profile:unsubscribe_title', { value: t('common:business') })}
      />
    </div>
  );
}
