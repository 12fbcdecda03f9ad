import { DialogHost } from '~/foundation/shell/DialogHost';
import { SignedInOnly } from '~/foundation/shell/user';
import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';

const TelegramLinkModal = lazyDialog(() => import('./TelegramLinkModal'));

/** Mounts the dialog that connects the account with Telegram. Any component can open it by its name. */
export const TelegramLinkDialog = () => (
  <SignedInOnly>
    <DialogHost name="telegramLink" Dialog={TelegramLinkModal} />
  </SignedInOnly>
);
