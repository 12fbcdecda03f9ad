/*
 * Shows the members of a business plan as a table, in which the owner can change a member's limit
 * or remove the member after a confirmation. The rows come straight from the props, so a change
 * appears only when the parent passes new data. That is why a removal ends with `refetchBusiness`,
 * and a saved limit is reported through `updateUserBusinessLimit`. The trash button of a row fills
 * `removal`, the dialog shows it, and `remove` sends its `userId`. Inviting is left to the parent.
 */
import { useState } from 'react';
import type { BusinessMember } from '~/foundation/api/userApi';
import { HttpError, isRefusal } from '~/foundation/http/httpError';
import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { ConfirmModal } from '~/foundation/ui/controls/ConfirmModal';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { TrashIcon } from '~/foundation/ui/icons/TrashIcon';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { useDisconnectUser } from '../../profileApi';
import { NoMembersIcon } from '../../profileIcons';
import { EmptyState } from '../EmptyState';
import { InfoHint } from '../InfoHint';
import { BusinessLimitInput } from './BusinessLimitInput';
import styles from './BusinessUsersTable.module.css';
import type { RequestLimit } from './businessLimit';

/**
 * Stands for a missing e-mail, Telegram name or request count. A count of 0 is a number, so it is
 * shown as 0.
 */
const NOTHING = '—';

interface BusinessUsersTableProps {
  /**
   * The order matters: the first column shows the position in this array, so the numbers move up
   * after a removal.
   */
  members: BusinessMember[];
  /** The highest limit that a member can get: the number of requests that the owner's plan has left. */
  maxLimit: number | null | undefined;
  /**
   * Called after a successful removal, and after one whose response was lost.
   */
  refetchBusiness: () => void;
  /**
   * Passed on to the limit field of each row, which calls it once the new limit has been saved,
   * not while the owner is typing.
   */
  updateUserBusinessLimit: (userId: number, limit: RequestLimit) => void;
  onInvite: () => void;
}

/** Lists the members of a business plan. The owner can invite and remove members, and limit their requests. */
export function BusinessUsersTable(props: BusinessUsersTableProps) {
  const { members, maxLimit, refetchBusiness, updateUserBusinessLimit, onInvite } = props;
  const { t } = useLanguage();
  const { mutate: disconnect, isLoading } = useDisconnectUser();
  /** The member to remove. `name` stays set after closing, because the dialog shows it while it fades out. */
  const [removal, setRemoval] = useState({ isAsked: false, userId: 0, name: '' });
  // This label and the next are elements in constants, because they appear in the table's head and
  // again inside each row.
  const telegramLabel = (
    <>
      {t('profile:telegram_title')}
      <InfoHint text={t('profile:telegram_username_tooltip')} />
    </>
  );
  const limitLabel = (
    <>
      {t('profile:requests_limit')}
      <InfoHint text={t('profile:requests_limit_tooltip')} />
    </>
  );
  // Changes only `isAsked`. For example, { isAsked: true, userId: 7, name: '3' } becomes {
  // isAsked: false, userId: 7, name: '3' }.
  const stopRemoving = () => setRemoval({ ...removal, isAsked: false });

  // Removes the member whom the dialog names. A refusal leaves `isAsked` true, so the owner can
  // try again or cancel. After a success or a lost response, the list is loaded again and the
  // dialog closes.
  async function remove() {
    const answer = await disconnect(removal.userId);
    if (answer instanceof HttpError) {
      toastFailure(answer);
      // After a refusal, the member is still in the list. After a lost response, the member may have been removed.
      if (isRefusal(answer)) return;
      // The reloaded list shows whether the member is gone. The failure toast is already visible,
      // so no success is reported here.
      refetchBusiness();
      stopRemoving();
      return;
    }
    refetchBusiness();
    stopRemoving();
    toasts.successToast(t('admin:success_save'));
  }

  return (
    <>
      <div className={styles.head}>
        <h2>
          {t('profile:business_dependent_users')}
          <InfoHint text={t('profile:business_dependent_users_tooltip')} />
        </h2>
        <AppButton onClick={onInvite}>
          <span className={styles.shortLabel}>{t('profile:add_dependent_user_short')}</span>
          <span className={styles.longLabel}>{t('profile:add_dependent_user')}</span>
        </AppButton>
      </div>
      <table className={styles.table}>
        <thead>
          <tr>
            <th>№</th>
            <th>{t('profile:email_title')}</th>
            <th>{telegramLabel}</th>
            <th>{t('common:requests_left')}</th>
            <th>{limitLabel}</th>
            <td />
          </tr>
        </thead>
        <tbody>
          {members.map(({ secondUserId, email, telegramUsername, requestCount, limitRequest }, index) => {
            // Tells the rows apart in the labels for screen readers and in the dialog. A member
            // with neither e-mail nor Telegram name gets the number from the first column: at
            // index 2, the name is '3'.
            const name = email || telegramUsername || String(index + 1);
            // With the id as the key, a limit that is being typed stays with its member when a row
            // above disappears. A member without an id falls back to the index, and gets neither a
            // limit field nor a trash button, because both requests need the id.
            return (
              <tr key={secondUserId ?? index}>
                <td>{index + 1}</td>
                <td>{email || NOTHING}</td>
                <td data-empty={!telegramUsername || undefined}>
                  <span className={styles.label}>{telegramLabel}</span>
                  {telegramUsername || NOTHING}
                </td>
                <td>
                  <span className={styles.label}>{t('common:requests_left')}</span>
                  {typeof requestCount === 'number' ? requestCount.toLocaleString('ru-RU') : NOTHING}
                </td>
                <td>
                  <span className={styles.label}>{limitLabel}</span>
                  {secondUserId !== undefined && (
                    <BusinessLimitInput
                      userId={secondUserId}
                      label={`${t('profile:requests_limit')}: ${name}`}
                      initialLimit={limitRequest ?? null}
                      maxLimit={maxLimit}
                      updateUserBusinessLimit={updateUserBusinessLimit}
                    />
                  )}
                </td>
                <td>
                  {secondUserId !== undefined && (
                    <IconButton
                      size={40}
                      className={styles.remove}
                      label={`${t('profile:unlink_account')}: ${name}`}
                      onClick={() => setRemoval({ isAsked: true, userId: secondUserId, name })}
                    >
                      <TrashIcon size="16px" />
                    </IconButton>
                  )}
                </td>
              </tr>
            );
          })}
        </tbody>
      </table>
      {members.length === 0 && (
        <EmptyState
          Icon={NoMembersIcon}
          title={t('profile:no_connected_accounts')}
          text={t('profile:add_users_to_manage_subscription')}
        />
      )}
      <ConfirmModal
        isOpen={removal.isAsked}
        onClose={stopRemoving}
        onConfirm={remove}
        isWaiting
        isLoading={isLoading}
        title={t('profile:unlink_business_confirm', { value: t('common:business') })}
        message={removal.name}
      />
    </>
  );
}
