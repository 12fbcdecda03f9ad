/*
 * Renders the installed version and a button for a manual update check, but only in the native
 * app. The button's look follows the shared `appUpdates` store, so it also shows a check that was
 * started elsewhere.
 */
import { Loader } from '@mantine/core';
import { appConfig } from '~/foundation/config/appConfig';
import { isNativeApp } from '~/foundation/config/platformInfo';
import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { RefreshIcon } from '~/foundation/ui/icons/RefreshIcon';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { appUpdates, checkForUpdates } from '~/frame/updates/appUpdates';
import styles from './AppVersion.module.css';

/** Shows the version of the phone app, and a button that checks for updates. `PhoneUpdates` then offers the update. */
export function AppVersion() {
  const { t } = useLanguage();
  const isChecking = appUpdates(({ status }) => status === 'checking');
  // Must stay below the hooks, because React needs the same hooks in each render.
  if (!isNativeApp()) return null;

  async function check() {
    // A true result ends here without a toast. Otherwise, the status is read from the store after
    // the wait, because the values of this render date from before the check.
    if (await checkForUpdates(true)) return;
    if (appUpdates.getState().status === 'error') toasts.errorToast(t('common:unknown_error_repeat'));
    else toasts.successToast(t('common:latest_version_installed'));
  }

  return (
    <footer className={styles.version}>
      <span>
        {t('common:app_version')} v{appConfig.APP_VERSION_NAME} ({appConfig.APP_BUILD_NUMBER})
      </span>
      <AppButton
        variant="outline"
        isDisabled={isChecking}
        leftSection={
          isChecking ? <Loader size={18} color="currentColor" /> : <RefreshIcon size={18} color="currentColor" />
        }
        onClick={check}
      >
        {t(isChecking ? 'common:checking_updates' : 'common:check_updates')}
      </AppButton>
    </footer>
  );
}
