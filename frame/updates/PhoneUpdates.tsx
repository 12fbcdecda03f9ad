import { useEffect } from 'react';
import { useMobileAnalytics } from '~/foundation/shell/analytics/mobileAnalytics';
import { useAndroidUpdates } from './appUpdates';
import { UpdateSheet } from './UpdateSheet';

/** Looks for updates of the phone application and offers them. */
export function PhoneUpdates() {
  const updates = useAndroidUpdates();
  const { status, updateInfo, updateType, checkForUpdates } = updates;
  const { trackFirstOpen, trackAppDownload } = useMobileAnalytics();

  useEffect(() => {
    checkForUpdates();
    trackFirstOpen();
  }, [checkForUpdates, trackFirstOpen]);

  useEffect(() => {
    if (status !== 'ready' || !updateInfo) return;
    trackAppDownload(updateType === 'native' ? 'apk' : 'live', updateInfo.versionCode);
  }, [status, updateInfo, updateType, trackAppDownload]);

  if (!updateInfo) return null;
  return (
    <UpdateSheet
      isOpen={updates.isModalOpen}
      onClose={() => updates.setIsModalOpen(false)}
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
