// The actions that the user can take in an open chat.
import { useEffect, useMemo, useRef } from 'react';
import type { UserRecord } from '~/foundation/api/types';
import { isMobileUserAgent } from '~/foundation/config/platformInfo';
import type { HttpError } from '~/foundation/http/httpError';
import { sessionRefusalStore } from '~/foundation/http/retryAfterSignIn';
import type { MessageActions } from '~/messages/chatViewProps';
import { stopReadingOf } from '~/voice/readAloud';
import type { QuestionOptions } from '../sending/submitQuestion';
import type { Chat } from '../types';
import { cancelDelete, markOrDeleteMessage } from './deleteMessages';
import { cancelEdit, editQuestion } from './editQuestion';
import { questionEditorOf } from './QuestionEditor';
import { repeatQuestion } from './repeatQuestion';
import { sendMessage, sendWithoutComposer } from './sendMessage';
import { toggleMessageSpeech } from './toggleMessageSpeech';

interface ConversationActions {
  /** Sends the text of the composer, with the attached files. */
  send: (text: string) => void;
  /** Sends a text that the user has chosen, not typed, such as a suggested question. The composer stays as it is. */
  sendDirectly: (text: string) => void;
  repeat: () => void;
  actions: MessageActions;
}

/** Returns whether the user has any tokens left (for assistants) or any requests left (for other chats). */
export function canPayFor({ assistant }: Pick<Chat, 'assistant'>, user: UserRecord | undefined): boolean {
  if (assistant) return Boolean(user?.assistantToken);
  return Boolean(user?.subscription?.leftAnswersCount || user?.extraRequestsCount);
}

/**
 * Returns the failure that the chat shows. While an answer is awaited, the only such failure is that the session has
 * ended, because then the answer can't be loaded until the user signs in again.
 */
export function useFailure({ send }: Pick<Chat, 'send'>): HttpError | null {
  const sessionRefusal = sessionRefusalStore(({ refusal }) => refusal);
  return send.isAwaitingAnswer ? sessionRefusal : send.error;
}

/**
 * Returns the functions that send, repeat, edit and delete messages in a chat, or read them aloud. The result stays the
 * same object while an answer grows, so that the messages aren't rendered again. For this, the caller must pass the
 * same `options` object every time.
 */
export function useConversationActions(key: string, options?: QuestionOptions): ConversationActions {
  const readId = useRef<string>(undefined);
  // biome-ignore lint/correctness/useExhaustiveDependencies: reading aloud also ends when another chat opens.
  useEffect(() => () => stopReadingOf(readId.current), [key]);

  return useMemo(() => {
    const sendDirectly = (text: string) => void sendWithoutComposer(key, text, options);
    return {
      send: (text) => void sendMessage(key, text, options),
      sendDirectly,
      repeat: () => void repeatQuestion(key, options),
      actions: {
        onDelete: (message) => markOrDeleteMessage(key, message),
        onCancelDelete: (message) => cancelDelete(key, message),
        onEdit: (message) => editQuestion(key, message),
        onCancelEdit: () => cancelEdit(key),
        renderEditor: isMobileUserAgent() ? undefined : questionEditorOf(key, options),
        onRepeat: sendDirectly,
        onToggleSpeech: (message) => {
          readId.current = message.id;
          toggleMessageSpeech(key, message);
        },
      },
    };
  }, [key, options]);
}
