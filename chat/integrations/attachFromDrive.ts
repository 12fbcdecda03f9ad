// Attaches a file from the user's Google Drive to the next message. The service reads the file there, so the browser
// never downloads it.

import { attachDocument } from '~/attachments/attachments';
import { getDriveToken, getIntegrations, processDriveFile } from '~/foundation/api/integrationsApi';
import { translate } from '~/foundation/shell/language';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import type { DriveFile, DrivePicker } from './drivePicker';

/** The service's name for the provider of the drive from which the user can attach files. */
export const DRIVE_PROVIDER = 'google';

const isConnected = () =>
  getIntegrations().then(
    (drives) => drives.some(({ provider }) => provider === DRIVE_PROVIDER),
    () => false,
  );

/**
 * Lets the user sign in to Google, and opens the file picker again with the new access token. Called if the picker
 * fails with the access token that our service has sent.
 */
async function pickAfterSignIn(picker: DrivePicker, failure: unknown): Promise<DriveFile | undefined> {
  const token = await picker.signIn();
  if (!token) throw failure;
  return picker.pick(token);
}

/**
 * Lets the user choose a file from their drive, and attaches it. Resolves with false if the user must connect the drive
 * first.
 */
export async function attachFromDrive(draftKey: string, picker: DrivePicker): Promise<boolean> {
  if (!(await isConnected())) return false;
  try {
    const { accessToken } = await getDriveToken();
    const file = await picker.pick(accessToken).catch((failure) => pickAfterSignIn(picker, failure));
    if (file) void attach(draftKey, file);
  } catch (failure) {
    toastFailure(failure, 'common:error');
  }
  return true;
}

async function attach(draftKey: string, { id, name, mimeType }: DriveFile): Promise<void> {
  const request = { provider: DRIVE_PROVIDER, fileId: id, fileName: name, mimeType };
  const outcome = await attachDocument(draftKey, name, () => processDriveFile(request));
  if (outcome === 'attached') toasts.successToast(translate('common:file_downloaded'));
}
