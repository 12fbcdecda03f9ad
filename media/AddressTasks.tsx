import { useCallback, useState } from 'react';
import { attachPictureAt } from '~/chat/attachments/attachments';
import { openChat, readChatAddress } from '~/chat/chatAddress';
import { NEW_CHAT_ID } from '~/chat/chatIds';
import { chatStore } from '~/chat/chatStore';
import { currentChat } from '~/chat/openedChat';
import { sendMessage } from '~/chat/sending/sendMessage';
import { translate, useLanguage } from '~/foundation/shell/language';
import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { useAddressTasks } from './takeAddressTask';

const ImageViewerModal = lazyDialog(() =>
  import('./viewer/ImageViewerModal').then((module) => ({ default: module.ImageViewerModal })),
);

/** The question goes to the chat that is open, with the picture. Beside the tabs that is the new one. */
function ask(address: string, question: string): true {
  if (readChatAddress().chatId < NEW_CHAT_ID) openChat({ chatId: NEW_CHAT_ID });
  const chat = currentChat();
  attachPictureAt(chat.key, address);
  void sendMessage(chat, question);
  return true;
}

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

/** For the chat page: does what a link to it asks for, and shows the picture that a link brings to a chat. */
export function AddressTasks() {
  const { t } = useLanguage();
  const [address, setAddress] = useState<string>();
  // Until then nobody knows which chat is open.
  const areChatsThere = chatStore(({ lists }) => lists.all !== undefined);
  const show = useCallback((source: string) => void findPicture(source).then(setAddress), []);
  useAddressTasks(show);
  if (!address || !areChatsThere) return null;
  return (
    <ImageViewerModal
      isOpen
      onClose={() => setAddress(undefined)}
      images={[address]}
      kind="chat"
      placeholder={t('image:question_image')}
      onSubmit={(question) => ask(address, question)}
    />
  );
}
