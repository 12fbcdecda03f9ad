import { useCallback, useState } from 'react';
import { chatStore } from '~/chat/chatStore';
import { VIDEO_CHAT_ID } from '~/foundation/config/appConstants';
import { translate } from '~/foundation/shell/language';
import { lazyOverlay } from '~/foundation/ui/lateParts/lazyPart';
import { toasts } from '~/foundation/ui/toasts/toasts';
import type { ShownPicture } from './LinkedPicture';
import { useLinkTasks } from './useLinkTasks';

// Not `lazyDialog`: these dialogs open without a click on a button, so a click elsewhere must not cancel them while
// they load.
const LinkedPicture = lazyOverlay(() => import('./LinkedPicture'));
const ConfirmSpendingModal = lazyOverlay(() => import('./ConfirmSpendingModal'));

async function loadPicture(source: string): Promise<string | undefined> {
  const picture = new Image();
  picture.src = source;
  try {
    await picture.decode();
    return picture.src;
  } catch {
    toasts.errorToast(translate('common:error_upload_files'));
    return undefined;
  }
}

/** Carries out what a link asks the chat page to do, for example to show a picture. */
export function LinkTasks() {
  const [shown, setShown] = useState<ShownPicture>();
  const [asked, setAsked] = useState<{ spend: () => void }>();
  // The picture is shown only once the chats are loaded, because the question about it goes to the open chat.
  const areChatsLoaded = chatStore(({ lists }) => lists.all !== undefined);
  const onShow = useCallback((source: string, chatId: number) => {
    const kind = chatId === VIDEO_CHAT_ID ? 'video' : 'chat';
    void loadPicture(source).then((address) => setShown(address ? { address, kind } : undefined));
  }, []);
  const onAsk = useCallback((spend: () => void) => setAsked({ spend }), []);
  useLinkTasks({ onShow, onAsk });
  return (
    <>
      {shown && areChatsLoaded && <LinkedPicture {...shown} onClose={() => setShown(undefined)} />}
      <ConfirmSpendingModal
        isOpen={asked !== undefined}
        onClose={() => setAsked(undefined)}
        onConfirm={() => asked?.spend()}
      />
    </>
  );
}
