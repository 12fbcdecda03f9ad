/*
 * Shows whether the plan renews and offers the opposite action: cancelling opens the wizard, and
 * restoring sends a request at once. The cancellation state is created here and handed to the
 * wizard, which changes it. Both the button in this section and the last step of the wizard use
 * the same `restore` function, and its success opens a separate confirmation dialog.
 */
import { InfoModal } from '~/account/InfoModal';
import { subscriptionEndText } from '~/account/subscriptionEnd';
import { useTabDialog } from '~/account/useTabDialog';
import type { UserSubscription } from '~/foundation/api/types';
import { useApiRequest } from '~/foundation/http/useApiRequest';
import { useLanguage } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { BrandButton, GhostButton } from '~/foundation/ui/controls/buttonPresets';
import { RowButton } from '~/foundation/ui/controls/RowButton';
import { CheckSquircleIcon } from '~/foundation/ui/icons/CheckSquircleIcon';
import { Markup } from '~/foundation/ui/Markup';
import { useIsNarrow } from '~/foundation/ui/screen';
import { getPlanDisplayName } from '~/plans/plans';
import { CancellationWizard } from './CancellationWizard';
import styles from './RenewalSection.module.css';
import { ReturnToChatButton } from './ReturnToChatButton';
import { restoreRenewal } from './renewal';
import { useCancellation } from './useCancellation';

/**
 * Lets the user stop the plan's renewal or restore it. Shows nothing to a member of another user's business plan,
 * because the plan's owner pays.
 */
export function RenewalSection() {
  const subscription = useUserContext().user?.subscription;
  // The check sits in a component of its own, so the hooks in `Renewal` run only when there is a
  // subscription, and `Renewal` needs no null checks.
  if (!subscription || subscription.isDependentUser) return null;
  return <Renewal subscription={subscription} />;
}

function Renewal({ subscription }: { subscription: UserSubscription }) {
  const { t } = useLanguage();
  const isNarrow = useIsNarrow();
  // Kept here rather than in the wizard, because the button that opens the wizard is in this
  // section.
  const cancellation = useCancellation();
  const { mutate: askForRenewal, isLoading: isRestoring } = useApiRequest(restoreRenewal);
  const [isRestored, setIsRestored] = useTabDialog();
  // Only the exact value `true` opens the confirmation. Comparing matters, because an error object
  // returned as the answer would also be truthy.
  const restore = async () => setIsRestored((await askForRenewal()) === true);
  const dismiss = () => setIsRestored(false);
  // Falls back from the display name to the raw type and then to a general text, just as the
  // wizard does, so both name the plan alike.
  const currentSubscription = getPlanDisplayName(subscription.type) || subscription.type || t('common:no_subscription');

  // Both dialogs stand outside the branch on `autoRenewal`. When that value changes after a
  // cancellation or a restore, the section swaps its text and button, but the dialog with the
  // result stays mounted. `data-renews` becomes undefined instead of false, because React leaves
  // out an undefined attribute but would write `false` as text.
  return (
    <>
      <div className={styles.renewal} data-renews={subscription.autoRenewal || undefined}>
        {subscription.autoRenewal ? (
          <>
            <p>
              <b>{t('profile:subscription_termination')}</b>
              {t('profile:stop_using_paid_plan')}
            </p>
            <RowButton
              text={t('profile:unsubscribe_button')}
              onClick={cancellation.open}
              dataTestId="profile_unsubscribe"
            />
          </>
        ) : (
          <>
            <p>
              <b>{t('profile:subscription_cancelled')}</b>
              {t('profile:subscription_saved', {
                value: subscriptionEndText(subscription),
                feature: currentSubscription,
              })}
            </p>
            <BrandButton w="auto" loading={isRestoring} onClick={restore} dataTestId="profile_restore">
              {t('profile:subscribe_button')}
            </BrandButton>
          </>
        )}
      </div>
      <CancellationWizard cancellation={cancellation} subscription={subscription} onRestore={restore} />
      <InfoModal
        isOpen={isRestored}
        onClose={dismiss}
        size={isNarrow ? 'xs' : '2xl'}
        icon={<CheckSquircleIcon size="32px" />}
        title={t('profile:cancel_subscription_return_success')}
        message={<Markup of="profile:cancel_subscription_return" values={{ currentSubscription }} />}
        buttons={
          <>
            <GhostButton h={40} onClick={dismiss}>
              {t('common:close')}
            </GhostButton>
            <ReturnToChatButton />
          </>
        }
      />
    </>
  );
}
