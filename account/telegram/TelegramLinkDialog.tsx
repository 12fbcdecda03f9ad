import { AskedDialog } from '~/foundation/shell/AskedDialog';
import { PageUser } from '~/foundation/shell/user';
import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';

const TelegramLinkModal = lazyDialog(() => import('./TelegramLinkModal'));

/** Answers every screen that asks for the connection with Telegram. */
export const TelegramLinkDialog = () => (
  <PageUser>
    <AskedDialog name="telegramLink" Dialog={TelegramLinkModal} />
  </PageUser>
);
