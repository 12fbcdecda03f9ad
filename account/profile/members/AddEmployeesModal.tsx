// The dialog in which the owner of a business plan invites a member by e-mail or Telegram user name.
import { type ReactNode, useRef } from 'react';
import { useForm } from 'react-hook-form';
import { PlainField } from '~/account/auth/fields/PlainField';
import { appConfig } from '~/foundation/config/appConfig';
import { HttpError, isRefusal } from '~/foundation/http/httpError';
import { useLanguage } from '~/foundation/shell/language';
import { refetchUser } from '~/foundation/shell/user';
import { AppInput } from '~/foundation/ui/controls/AppInput';
import { AppModal } from '~/foundation/ui/controls/AppModal';
import { PrimaryButton } from '~/foundation/ui/controls/PrimaryButton';
import { Markup } from '~/foundation/ui/Markup';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { useConnectUser } from '../../profileApi';
import styles from './AddEmployeesModal.module.css';
import { isEmailOrTelegram } from './memberIdentifier';

interface AddEmployeesModalProps {
  isOpen: boolean;
  onClose: () => void;
  /**
   * Called after a success, but also after a lost response. So it means that the members may have
   * changed, not that an invitation was certainly sent.
   */
  onInvited?: () => void;
  footerText?: ReactNode;
}

/** The dialog in which the owner of a business plan invites a member. */
export default function AddEmployeesModal({ isOpen, onClose, onInvited, footerText }: AddEmployeesModalProps) {
  const { t } = useLanguage();
  const { mutate: connect, isLoading } = useConnectUser();
  // With `onChange`, the field is validated at each change, so the error appears and disappears
  // while the owner is typing.
  const { register, handleSubmit, reset, getValues, formState } = useForm({
    mode: 'onChange',
    defaultValues: { userData: '' },
  });
  // The dialog focuses the input through this ref when it opens.
  const field = useRef<HTMLInputElement>(null);
  const error = formState.errors.userData?.message;

  // Runs only with a valid field, because `handleSubmit` validates first. A failure arrives as a
  // returned `HttpError`, not as an exception. It leaves the dialog open with the text, so that
  // the owner can correct it or send it again.
  async function invite({ userData }: { userData: string }) {
    const identifier = userData.trim();
    const answer = await connect(identifier);
    if (answer instanceof HttpError) {
      toastFailure(answer);
      // If the response was lost, the invitation may still have been sent.
      if (!isRefusal(answer)) onInvited?.();
      return;
    }
    // If the owner is already typing the next invitation, the dialog stays open and keeps their text.
    if (getValues('userData') === userData) onClose();
    // Reached only after a success. After a lost response, only `onInvited` is called.
    refetchUser();
    onInvited?.();
    // Names the invited user, because the field may already hold the next one.
    toasts.successToast(t('profile:business_sended_invite_message', { user: identifier }));
  }

  // Clears the text and its error too. The form's state lives in this component and not in the
  // dialog's body, so closing alone wouldn't reset it.
  function resetAndClose() {
    reset();
    onClose();
  }

  const input = register('userData', {
    required: t('validation_error:required'),
    // An empty field never gets this message, because `required` is checked first.
    validate: (value) => isEmailOrTelegram(value) || t('validation_error:invalid_email_or_telegram'),
  });

  return (
    <AppModal
      isOpen={isOpen}
      onClose={resetAndClose}
      size="xl"
      title={t('common:add_employees')}
      initialFocusRef={field}
      body={
        <form className={styles.form} noValidate onSubmit={handleSubmit(invite)}>
          {appConfig.TELEGRAM_BOT_URL && (
            <p>
              <Markup
                of="common:add_dependent_user_description"
                values={{
                  label: `@${appConfig.TELEGRAM_BOT_USERNAME}`,
                  url: appConfig.TELEGRAM_BOT_URL,
                  color: 'var(--linkInk)',
                }}
              />
            </p>
          )}
          <PlainField message={error}>
            <AppInput
              {...input}
              ref={(element: HTMLInputElement | null) => {
                // This ref replaces the one in `input`, so it must stand after the spread and pass
                // the element on. Without this call, the form library wouldn't get the element.
                input.ref(element);
                field.current = element;
              }}
              aria-label={t('field:email_or_telegram')}
              placeholder={t('field:email_or_telegram')}
              autoComplete="off"
              autoCapitalize="none"
              onFocus={({ target }) => target.select()}
            />
          </PlainField>
          <PrimaryButton type="submit" w="fit-content" loading={isLoading}>
            {t('common:business_send_invite_button')}
          </PrimaryButton>
          {footerText}
        </form>
      }
    />
  );
}
