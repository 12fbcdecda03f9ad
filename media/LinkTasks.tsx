import { useCallback, useState } from 'react';
import { photoAt } from '~/attachments/keptFiles';
import { openChat, readChatAddress } from '~/chat/chatAddress';
import { NEW_CHAT_ID } from '~/chat/chatIds';
import { chatStore } from '~/chat/chatStore';
import { currentChat } from '~/chat/openedChat';
import { sendWithoutComposer } from '~/chat/sending/sendMessage';
import { VIDEO_CHAT_ID } from '~/foundation/config/appConstants';
import { translate, useLanguage } from '~/foundation/shell/language';
import { lazyOverlay } from '~/foundation/ui/lateParts/lazyPart';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { useLinkTasks } from './useLinkTasks';
import { orderFilmOutsideVideoTab } from './videoTab';

// Not `lazyDialog`: these dialogs open without a click on a button, so a click elsewhere must not cancel them while
// they load.
const ImageViewerModal = lazyOverlay(() => import('./viewer/ImageViewerModal'));
const ConfirmSpendingModal = lazyOverlay(() => import('./ConfirmSpendingModal'));

/** Sends the question and the picture to the open chat, or to a new chat if the studio or the video tab is open. */
function askAboutPicture(address: string, question: string): true {
  if (readChatAddress().chatId < NEW_CHAT_ID) openChat({ chatId: NEW_CHAT_ID });
  void sendWithoutComposer(currentChat().key, question, undefined, [photoAt(address)]);
  return true;
}

function orderFilmFromPicture(address: string, words: string): true {
  void orderFilmOutsideVideoTab(words, [photoAt(address).id]);
  return true;
}

/**
 * What the text field is for when a link has opened a picture. In a chat, the user asks a question about the picture.
 * In the video tab, they order a film that is made from it.
 */
const VIEWERS = {
  chat: { placeholder: 'image:question_image', submitLabel: 'image:send', submit: askAboutPicture },
  video: { placeholder: 'chat:how_animate_image', submitLabel: 'chat:add_video', submit: orderFilmFromPicture },
} as const;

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

interface ShownPicture {
  address: string;
  kind: keyof typeof VIEWERS;
}

function LinkedPicture({ address, kind, onClose }: ShownPicture & { onClose: () => void }) {
  const { t } = useLanguage();
  const { placeholder, submitLabel, submit } = VIEWERS[kind];
  return (
    <ImageViewerModal
      isOpen
      onClose={onClose}
      images={[address]}
      kind={kind}
      placeholder={t(placeholder)}
      submitLabel={t(submitLabel)}
      onSubmit={(question) => submit(address, question)}
    />
  );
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
