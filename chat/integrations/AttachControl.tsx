import { Suspense } from 'react';
import { AttachButton } from '~/attachments/AttachButton';
import { appConfig } from '~/foundation/config/appConfig';
import { userStore } from '~/foundation/shell/user';
import { lazyPart } from '~/foundation/ui/lateParts/lazyPart';

const AttachMenu = lazyPart(() => import('./AttachMenu'));

const { GOOGLE_APP_ID, GOOGLE_CLIENT_ID, GOOGLE_DEVELOPER_KEY, INTEGRATIONS_USER_ID } = appConfig;
const hasDrive = [GOOGLE_APP_ID, GOOGLE_CLIENT_ID, GOOGLE_DEVELOPER_KEY].every(Boolean);

/**
 * Shows the button that attaches files from the device. If Google Drive is configured, the button opens a menu with
 * both sources, but only for the user whose id is `INTEGRATIONS_USER_ID`.
 */
export function AttachControl({ draftKey }: { draftKey: string }) {
  const isOffered = userStore(({ user }) => hasDrive && user?.id === INTEGRATIONS_USER_ID);
  const button = <AttachButton draftKey={draftKey} />;
  if (!isOffered) return button;
  return (
    <Suspense fallback={button}>
      <AttachMenu draftKey={draftKey} />
    </Suspense>
  );
}
