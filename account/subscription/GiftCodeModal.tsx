// The dialog in which a user enters the code of a plan that they got as a gift.
import { useEffect, useRef, useState } from 'react';
import { useNavigate } from 'react-router';
import { normalizeCode } from '~/account/auth/authRules';
import { hasNewOrExtendedPlan } from '~/account/payment/goods';
import type { UserRecord } from '~/foundation/api/types';
import { CHAT_ROUTE } from '~/foundation/config/appConstants';
import { HttpError, isRefusal } from '~/foundation/http/httpError';
import type { OpenStateProps } from '~/foundation/shell/DialogHost';
import { useLanguage } from '~/foundation/shell/language';
import { pollAccountUntil } from '~/foundation/shell/pollAccountUntil';
import { refetchUser, userStore } from '~/foundation/shell/user';
import { AppInput } from '~/foundation/ui/controls/AppInput';
import { AppModal } from '~/foundation/ui/controls/AppModal';
import { BrandButton, GhostButton } from '~/foundation/ui/controls/buttonPresets';
import { TouchTooltip } from '~/foundation/ui/controls/TouchTooltip';
import { GiftIcon } from '~/foundation/ui/icons/GiftIcon';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { useGiftActivation } from '~/plans/paymentApi';
import styles from './GiftCodeModal.module.css';

/**
 * Tells whether the gift code has worked although the activation request has failed, because only the response may have
 * been lost. To find out, polls the account for about a minute. The request can't be repeated, because a code works
 * only once.
 */
const hasTakenEffect = async (failure: HttpError, before: UserRecord | null): Promise<boolean> =>
  !isRefusal(failure) && before !== null && pollAccountUntil((user) => hasNewOrExtendedPlan(before, user));

/** The dialog in which the user enters the code of a plan that they got as a gift. */
export default function GiftCodeModal({ isOpen, onClose }: OpenStateProps) {
  const { t } = useLanguage();
  const navigate = useNavigate();
  const { mutate: activate } = useGiftActivation();
  const [isLoading, setIsLoading] = useState(false);
  const [typed, setTyped] = useState('');
  const token = normalizeCode(typed);
  const isShown = useRef(isOpen);
  useEffect(() => {
    isShown.current = isOpen;
  }, [isOpen]);

  async function submit() {
    const before = userStore.getState().user;
    setIsLoading(true);
    const answer = await activate(token);
    const isRefused = answer instanceof HttpError && !(await hasTakenEffect(answer, before));
    setIsLoading(false);
    if (isRefused) {
      toastFailure(answer);
      return;
    }
    toasts.successToast(t('common:promo_code_successfully_activated'));
    refetchUser();
    // If the user has closed the dialog in the meantime, they stay on their page and aren't taken to the chats.
    if (!isShown.current) return;
    onClose();
    navigate(CHAT_ROUTE);
  }

  return (
    <AppModal
      isOpen={isOpen}
      onClose={onClose}
      size="xl"
      borderRadius={16}
      hideHeader
      hideCloseButton
      title={t('profile:activation_promo_code')}
      paddingTop={24}
      body={
        <form
          className={styles.form}
          onSubmit={(event) => {
            event.preventDefault();
            if (token && !isLoading) submit();
          }}
        >
          <GiftIcon size="32px" color="var(--brand500)" />
          <h2>{t('profile:activation_promo_code')}</h2>
          <p>{t('profile:enter_code_friend')}</p>
          <label htmlFor="gift-code">{t('common:promocode_placeholder')}</label>
          <AppInput
            id="gift-code"
            className={styles.field}
            name="token"
            autoComplete="off"
            data-autofocus
            value={typed}
            onChange={({ target }) => setTyped(target.value)}
          />
          <div className={styles.buttons}>
            <GhostButton h={40} py={0} miw={101} onClick={onClose}>
              {t('profile:cancel')}
            </GhostButton>
            <TouchTooltip label={t('common:empty_promocode')} disabled={Boolean(token)}>
              <BrandButton type="submit" h={40} py={0} miw={129} loading={isLoading} isDisabled={!token}>
                {t('profile:activate_code')}
              </BrandButton>
            </TouchTooltip>
          </div>
        </form>
      }
    />
  );
}
