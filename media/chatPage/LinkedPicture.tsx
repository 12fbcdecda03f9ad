// The picture that a link has opened, with a field for a question about it, or for a film that is made from it.
import { photoAt } from '~/attachments/keptFiles';
import { openChat, readChatAddress } from '~/chat/chatAddress';
import { NEW_CHAT_ID } from '~/chat/chatIds';
import { sendWithoutComposer } from '~/chat/conversation/sendMessage';
import { currentChat } from '~/chat/openedChat';
import { useLanguage } from '~/foundation/shell/language';
import ImageViewerModal from '../viewer/ImageViewerModal';
import { orderFilmOutsideVideoTab } from './videoTab';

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

export interface ShownPicture {
  address: string;
  kind: keyof typeof VIEWERS;
}

export default function LinkedPicture({ address, kind, onClose }: ShownPicture & { onClose: () => void }) {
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
