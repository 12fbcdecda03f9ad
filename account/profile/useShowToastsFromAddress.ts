// Shows toasts for results that the address reports when another site sends the user back to the profile.
import { useEffect } from 'react';
import { useSearchParams } from 'react-router';
import { SYNC_ACCOUNTS_PARAM } from '~/foundation/config/queryKeys';
import { setQueryParams } from '~/foundation/shell/address/address';
import { translate } from '~/foundation/shell/language';
import { refetchUser } from '~/foundation/shell/user';
import { toasts } from '~/foundation/ui/toasts/toasts';

const INTEGRATION_SUCCESS = 'integration_success';
const INTEGRATION_ERROR = 'integration_error';
const DRIVES = ['google', 'yandex'] as const;
/** The address has this parameter if the user comes from the link in the e-mail for a forgotten password. */
const PASSWORD = 'password';

/**
 * Shows toasts for the results that other sites report in the profile's URL, such as a connected drive. Also loads the
 * account again after a click on the link in the e-mail for a forgotten password, because this link signs the user in.
 */
export function useShowToastsFromAddress(): void {
  const [query] = useSearchParams();
  const isTelegramLinked = query.get(SYNC_ACCOUNTS_PARAM) === 'true';
  const isFromPasswordEmail = query.get(PASSWORD) === 'true';
  const connectedDrive = query.get(INTEGRATION_SUCCESS);
  const isDriveRefused = query.has(INTEGRATION_ERROR);

  useEffect(() => {
    if (isTelegramLinked) toasts.successToast(translate('profile:telegram_account_successfully_bound'));
  }, [isTelegramLinked]);

  useEffect(() => {
    if (isFromPasswordEmail) refetchUser();
  }, [isFromPasswordEmail]);

  useEffect(() => {
    if (!connectedDrive) return;
    // Anybody can write an address, so only known names are shown in a toast.
    const drive = DRIVES.find((name) => name === connectedDrive);
    if (drive) toasts.successToast(translate(`profile:${INTEGRATION_SUCCESS}_${drive}`));
    setQueryParams({ [INTEGRATION_SUCCESS]: null });
  }, [connectedDrive]);

  useEffect(() => {
    if (!isDriveRefused) return;
    toasts.errorToast(translate('profile:integration_error_msg'));
    setQueryParams({ [INTEGRATION_ERROR]: null });
  }, [isDriveRefused]);
}
