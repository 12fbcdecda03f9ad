/*
 * Starts the check for updates when it is mounted, and hands the state and actions of
 * `useAndroidUpdates` to the sheet. It adds two things: the analytics, and the decision when the
 * sheet may open by itself.
 */
import { useEffect } from 'react';
import { useMobileAnalytics } from '~/foundation/shell/analytics/mobileAnalytics';
import { useAutoOpen } from '~/foundation/ui/controls/autoOpen';
import { useAndroidUpdates } from './appUpdates';
import { UpdateSheet } from './UpdateSheet';

/** Checks for updates of the phone app, and offers them. */
export default function PhoneUpdates() {
  const updates = useAndroidUpdates();
  const { status, updateInfo, updateType, isModalOpen, isAskedFor, checkForUpdates } = updates;
  // Only an offer that the user didn't ask for goes through `useAutoOpen`. A requested one opens
  // as soon as `isModalOpen` is true.
  const offer = useAutoOpen(isModalOpen && !isAskedFor);
  const { trackFirstOpen, trackAppDownload } = useMobileAnalytics();

  useEffect(() => {
    checkForUpdates();
    trackFirstOpen();
  }, [checkForUpdates, trackFirstOpen]);

  useEffect(() => {
    if (status !== 'ready' || !updateInfo) return;
    trackAppDownload(updateType === 'native' ? 'apk' : 'live', updateInfo.versionCode);
  }, [status, updateInfo, updateType, trackAppDownload]);

  // Resets both sources of `isOpen`: the flag of the updates and the automatic offer.
  const close = () => {
    updates.setIsModalOpen(false);
    offer.close();
  };

  // Stands after the effects, so the check still starts while there is nothing to offer.
  if (!updateInfo) return null;
  return (
    <UpdateSheet
      isOpen={isModalOpen && (isAskedFor || offer.isOpen)}
      onClose={close}
      updateInfo={updateInfo}
      status={status}
      updateType={updateType}
      progress={updates.progress}
      error={updates.error}
      onDownload={updates.downloadUpdate}
      onInstall={updates.installUpdate}
    />
  );
}
