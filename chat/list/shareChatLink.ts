import { appConfig } from '~/foundation/config/appConfig';
import { isClosedByUser } from '~/foundation/native/closedByUser';
import { nativeBridge } from '~/foundation/native/nativeBridge';
import { translate } from '~/foundation/shell/language';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { toastWhileLoading } from '~/foundation/ui/toasts/toastWhileLoading';
import { shareChatRequest } from '../chatApi';
import type { Chat } from '../types';
import { openListDialog } from './listActivity';

/**
 * Opens the share sheet of the phone app. Returns false in browsers and after a failure, so that our own dialog opens
 * instead. Returns true also if the user has closed the sheet, because no other dialog should follow then.
 */
async function openPhoneShareSheet(url: string): Promise<boolean> {
  if (!nativeBridge().isNative) return false;
  try {
    await nativeBridge().share({
      title: translate('chat:share_title'),
      text: translate('chat:share_text', { appName: appConfig.APP_DISPLAY_NAME }),
      dialogTitle: translate('chat:share_dialog_title'),
      url,
    });
    return true;
  } catch (failure) {
    if (isClosedByUser(failure)) return true;
    console.error('Share error', failure);
    return false;
  }
}

/** Publishes the chat as it is now, and returns the address where everyone can read it. */
async function shareChat(id: number): Promise<string | undefined> {
  try {
    const { token } = await shareChatRequest(id);
    return `${appConfig.SHARE_BASE_URL}/s/${encodeURIComponent(token)}`;
  } catch (failure) {
    toastFailure(failure);
    return undefined;
  }
}

/** Publishes a chat, and lets the user share the link to it. */
export async function shareChatLink({ id, title }: Pick<Chat, 'id' | 'title'>): Promise<void> {
  const link = await toastWhileLoading(shareChat(id));
  if (link && !(await openPhoneShareSheet(link))) openListDialog({ kind: 'share', title, link });
}
