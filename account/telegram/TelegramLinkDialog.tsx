import { PageUser } from '~/foundation/shell/user';
import { LazyDialog } from '~/foundation/ui/lateParts/LazyDialog';

const loadModal = () => import('./TelegramLinkModal').then((module) => module.TelegramLinkModal);

/** Answers every screen that asks for the connection with Telegram. */
export const TelegramLinkDialog = () => (
  <PageUser>
    <LazyDialog name="telegramLink" load={loadModal} />
  </PageUser>
);
