import { useState } from 'react';
import { attachPictureAt } from '~/chat/attachments/attachments';
import { currentChat } from '~/chat/openedChat';
import { sendMessage } from '~/chat/sending/sendMessage';
import { useLanguage } from '~/foundation/shell/language';
import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';
import { useAddressTasks } from './takeAddressTask';

const ImageViewerModal = lazyDialog(() =>
  import('./viewer/ImageViewerModal').then((module) => ({ default: module.ImageViewerModal })),
);

/** The question goes to the chat that is open, with the picture. */
function ask(address: string, question: string): true {
  const chat = currentChat();
  attachPictureAt(chat.key, new URL(address, window.location.href).href);
  void sendMessage(chat, question);
  return true;
}

/** For the chat page: does what a link to it asks for, and shows the picture that a link brings to a chat. */
export function AddressTasks() {
  const { t } = useLanguage();
  const [address, setAddress] = useState<string>();
  useAddressTasks(setAddress);
  if (!address) return null;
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
