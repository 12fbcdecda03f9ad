/*
 * Offers two sources for an attachment and follows a choice from the drive while it is in
 * progress. The device item clicks a file field that is rendered beside the popup, and
 * `FileChooser` handles the rest. The drive item runs `attachFromDrive`, during which the trigger
 * is disabled and shows a spinner. If that reports a drive that isn't connected, the dialog for
 * connecting opens.
 */
import { useRef, useState } from 'react';
import { FileChooser } from '~/attachments/FileChooser';
import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { PopupMenu, PopupMenuItem, usePopupMenu } from '~/foundation/ui/controls/PopupMenu';
import { AttachIcon } from '~/foundation/ui/icons/AttachIcon';
import { GoogleIcon } from '~/foundation/ui/icons/GoogleIcon';
import { SmartphoneIcon } from '~/foundation/ui/icons/SmartphoneIcon';
import { Spinner } from '~/messages/Spinner';
import styles from './AttachMenu.module.css';
import { attachFromDrive, DRIVE_PROVIDER } from './attachFromDrive';
import { ConnectIntegrationModal } from './ConnectIntegrationModal';
import { type DrivePicker, googleDrivePicker } from './drivePicker';

interface AttachMenuProps {
  draftKey: string;
  /**
   * Tests pass an imitation here; without it, Google's own dialogs open.
   */
  picker?: DrivePicker;
}

/** Shows the menu that attaches files from the device or from the user's Google Drive. */
export default function AttachMenu({ draftKey, picker = googleDrivePicker }: AttachMenuProps) {
  const { t } = useLanguage();
  const menu = usePopupMenu();
  // Refers to the wrapper, because the input itself is rendered inside `FileChooser`; the menu
  // item looks it up on click.
  const device = useRef<HTMLDivElement>(null);
  const [isPicking, setIsPicking] = useState(false);
  const [isConnecting, setIsConnecting] = useState(false);

  const pick = async () => {
    setIsPicking(true);
    // False means only that the drive isn't connected. A cancelled or failed choice resolves with
    // true, so it doesn't open the dialog, and the trigger is enabled again below. Reading the
    // chosen file isn't awaited, so the spinner ends before that does.
    if (!(await attachFromDrive(draftKey, picker))) setIsConnecting(true);
    setIsPicking(false);
  };

  return (
    <>
      <IconButton
        size={36}
        className={styles.trigger}
        label={t('chat:upload_file')}
        disabled={isPicking}
        {...menu.trigger}
      >
        {isPicking ? <Spinner /> : <AttachIcon size="22px" color="currentColor" />}
      </IconButton>
      {menu.anchor && (
        <PopupMenu label={t('chat:upload_file')} anchor={menu.anchor} onClose={menu.close}>
          <PopupMenuItem
            icon={<SmartphoneIcon size="20px" color="currentColor" />}
            onClick={() => device.current?.querySelector('input')?.click()}
          >
            {t('chat:upload_from_device')}
          </PopupMenuItem>
          <PopupMenuItem icon={<GoogleIcon size="20px" />} testId="attach_google_drive" onClick={pick}>
            Google Drive
          </PopupMenuItem>
        </PopupMenu>
      )}
      {/* The file field is outside of the menu, because the menu has closed by the time the user has chosen a file. */}
      <div ref={device} hidden>
        <FileChooser draftKey={draftKey} label={t('chat:upload_file')} testId="attach_file">
          {null}
        </FileChooser>
      </div>
      <ConnectIntegrationModal isOpen={isConnecting} onClose={() => setIsConnecting(false)} provider={DRIVE_PROVIDER} />
    </>
  );
}
