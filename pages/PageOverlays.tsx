// What may lie over any page: the dialogs that its parts ask for, each of which brings its own code when it first opens,
// and the offers to take back a deletion.
import { SignUpDialog } from '~/account/auth/signUp/SignUpDialog';
import { PurchaseDialogs } from '~/account/payment/PurchaseDialogs';
import { TelegramLinkDialog } from '~/account/telegram/TelegramLinkDialog';
import { onSignOut } from '~/foundation/http/pageOwner';
import { UndoCountdownToasts } from '~/foundation/ui/toasts/UndoCountdownToasts';
import { forgetUnsentWork } from '~/media/forgetUnsentWork';

onSignOut(forgetUnsentWork);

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
