import { useRef, useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { HoverMenu } from '~/foundation/ui/controls/HoverMenu';
import { AttachIcon } from '~/foundation/ui/icons/AttachIcon';
import { GoogleIcon } from '~/foundation/ui/icons/GoogleIcon';
import { SmartphoneIcon } from '~/foundation/ui/icons/SmartphoneIcon';
import { Spinner } from '~/messages/Spinner';
import { FileChooser } from '../attachments/FileChooser';
import styles from './AttachMenu.module.css';
import { attachFromDrive, DRIVE } from './attachFromDrive';
import { ConnectIntegrationModal } from './ConnectIntegrationModal';
import { type DrivePicker, googleDrivePicker } from './drivePicker';

interface AttachMenuProps {
  draftKey: string;
  picker?: DrivePicker;
}

export function AttachMenu({ draftKey, picker = googleDrivePicker }: AttachMenuProps) {
  const { t } = useLanguage();
  const device = useRef<HTMLDivElement>(null);
  const [isPicking, setIsPicking] = useState(false);
  const [isConnecting, setIsConnecting] = useState(false);

  const pick = async () => {
    setIsPicking(true);
    if (!(await attachFromDrive(draftKey, picker))) setIsConnecting(true);
    setIsPicking(false);
  };

  return (
    <>
      <HoverMenu
        label={t('chat:upload_file')}
        trigger={isPicking ? <Spinner /> : <AttachIcon size="22px" color="currentColor" />}
        triggerClassName={styles.trigger}
        listClassName={styles.list}
        align="end"
      >
        <button type="button" role="menuitem" onClick={() => device.current?.querySelector('input')?.click()}>
          <SmartphoneIcon size="20px" color="currentColor" />
          {t('chat:upload_from_device')}
        </button>
        <button type="button" role="menuitem" disabled={isPicking} data-test-id="attach_google_drive" onClick={pick}>
          <GoogleIcon size="20px" />
          Google Drive
        </button>
      </HoverMenu>
      {/* Outside of the menu, which is gone when the device has its answer. */}
      <div ref={device} hidden>
        <FileChooser draftKey={draftKey} label={t('chat:upload_file')} testId="attach_file">
          {null}
        </FileChooser>
      </div>
      <ConnectIntegrationModal isOpen={isConnecting} onClose={() => setIsConnecting(false)} provider={DRIVE} />
    </>
  );
}
