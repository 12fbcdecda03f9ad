// The dialogs that any page can open, and the toasts that offer to undo a deletion. The code of each dialog loads when
// the dialog opens for the first time.
import { SignUpDialog } from '~/account/auth/signUp/SignUpDialog';
import { PurchaseDialogs } from '~/account/dialogs/PurchaseDialogs';
import { TelegramLinkDialog } from '~/account/telegram/TelegramLinkDialog';
import { onSignOut } from '~/foundation/http/pageOwner';
import { keepPreferenceCookies } from '~/foundation/ui/keepPreferenceCookies';
import { UndoCountdownToasts } from '~/foundation/ui/toasts/UndoCountdownToasts';
import { forgetUnsentWork } from '~/media/chatPage/forgetUnsentWork';

onSignOut(forgetUnsentWork);
// Called here, because this code loads late, but on every page except those for sign-in and sign-up.
keepPreferenceCookies();

/**
 * Shows the dialogs that any page can open, such as those for purchases, and the toasts that offer to undo a deletion.
 */
export default function PageOverlays() {
  return (
    <>
      <SignUpDialog />
      <TelegramLinkDialog />
      <PurchaseDialogs />
      <UndoCountdownToasts />
    </>
  );
}
