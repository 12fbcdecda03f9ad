import { useCallback, useState } from 'react';
import { photoAt } from '~/attachments/keptFiles';
import { openChat, readChatAddress } from '~/chat/chatAddress';
import { NEW_CHAT_ID } from '~/chat/chatIds';
import { chatStore } from '~/chat/chatStore';
import { currentChat } from '~/chat/openedChat';
import { sendOffered } from '~/chat/sending/sendMessage';
import { VIDEO_CHAT_ID } from '~/foundation/config/appConstants';
import { translate, useLanguage } from '~/foundation/shell/language';
import { lazyOverlay } from '~/foundation/ui/lateParts/lazyPart';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { useAddressTasks } from './takeAddressTask';
import { orderFromPage } from './videoTab';

// Nobody has pressed for them: no press elsewhere may turn down what a link has brought.
const ImageViewerModal = lazyOverlay(() => import('./viewer/ImageViewerModal'));
const SpendingQuestion = lazyOverlay(() => import('./SpendingQuestion'));

/** The question goes to the chat that is open, with the picture. Beside the tabs that is the new one. */
function ask(address: string, question: string): true {
  if (readChatAddress().chatId < NEW_CHAT_ID) openChat({ chatId: NEW_CHAT_ID });
  void sendOffered(currentChat().key, question, undefined, [photoAt(address)]);
  return true;
}

function animate(address: string, words: string): true {
  void orderFromPage(words, [photoAt(address).id]);
  return true;
}

/** A question about it, or what is to happen in it: that depends on where the link leads. */
const VIEWERS = {
  chat: { placeholder: 'image:question_image', submitLabel: 'image:send', submit: ask },
  video: { placeholder: 'chat:how_animate_image', submitLabel: 'chat:add_video', submit: animate },
} as const;

async function findPicture(source: string): Promise<string | undefined> {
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

/** For the chat page: does what a link to it asks for, and shows the picture that a link brings to a chat. */
export function AddressTasks() {
  const [shown, setShown] = useState<ShownPicture>();
  const [asked, setAsked] = useState<{ spend: () => void }>();
  // Until then nobody knows which chat is open.
  const areChatsThere = chatStore(({ lists }) => lists.all !== undefined);
  const onShow = useCallback((source: string, chatId: number) => {
    const kind = chatId === VIDEO_CHAT_ID ? 'video' : 'chat';
    void findPicture(source).then((address) => setShown(address ? { address, kind } : undefined));
  }, []);
  const onAsk = useCallback((spend: () => void) => setAsked({ spend }), []);
  useAddressTasks({ onShow, onAsk });
  return (
    <>
      {shown && areChatsThere && <LinkedPicture {...shown} onClose={() => setShown(undefined)} />}
      <SpendingQuestion
        isOpen={asked !== undefined}
        onClose={() => setAsked(undefined)}
        onConfirm={() => asked?.spend()}
      />
    </>
  );
}
