import { DialogHost } from '~/foundation/shell/DialogHost';
import { SignedInOnly } from '~/foundation/shell/user';
import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';

const TelegramLinkModal = lazyDialog(() => import('./TelegramLinkModal'));

/** Answers every screen that asks for the connection with Telegram. */
export const TelegramLinkDialog = () => (
  <SignedInOnly>
    <DialogHost name="telegramLink" Dialog={TelegramLinkModal} />
  </SignedInOnly>
);
