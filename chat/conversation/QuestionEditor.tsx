// Edits a question in its own place in the chat. The user can add pictures to it.
import { AttachedFiles } from '~/attachments/AttachedFiles';
import { hasAttachments, isAttaching, pastePicture, useAttachments } from '~/attachments/attachments';
import { editDraftKeyOf } from '~/messages/composer/composerDraft';
import { MessageEditor } from '~/messages/composer/MessageEditor';
import type { ChatMessage } from '~/messages/types';
import { chatStore, findChat, isBusy } from '../chatStore';
import type { QuestionOptions } from '../sending/submitQuestion';
import { cancelEdit, sendEdited } from './editQuestion';

interface QuestionEditorProps {
  chatKey: string;
  message: ChatMessage;
  options?: QuestionOptions;
}

/** Shows the editor of a question in its own place. */
function QuestionEditor({ chatKey, message, options }: QuestionEditorProps) {
  const draftKey = editDraftKeyOf(message);
  const attached = useAttachments(draftKey);
  const isUploading = isAttaching(attached);
  const isBlocked = chatStore((state) => {
    const chat = findChat(chatKey, state);
    return chat !== undefined && (isBusy(chat) || chat.isDeletingMessages);
  });

  return (
    <MessageEditor
      draftKey={draftKey}
      isBusy={isBlocked || isUploading}
      hasAttachments={hasAttachments(attached) || isUploading}
      attachments={<AttachedFiles draftKey={draftKey} />}
      onPaste={(event) => pastePicture(draftKey, event)}
      onSubmit={(text) => sendEdited(chatKey, text, options)}
      onCancel={() => cancelEdit(chatKey)}
    />
  );
}

/** Returns a function that renders the editor of a question in this chat. */
export const questionEditorOf = (chatKey: string, options?: QuestionOptions) => (message: ChatMessage) => (
  <QuestionEditor chatKey={chatKey} message={message} options={options} />
);
