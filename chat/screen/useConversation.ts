// What a window does with the chat that it shows.
import { useEffect, useMemo, useRef } from 'react';
import type { UserRecord } from '~/foundation/api/types';
import { isMobileUserAgent } from '~/foundation/config/platformInfo';
import type { HttpError } from '~/foundation/http/httpError';
import { sessionRefusalStore } from '~/foundation/http/retryAfterSignIn';
import type { MessageActions } from '~/messages/chatViewProps';
import { stopReadingOf } from '~/voice/readAloud';
import { cancelDelete, markOrDeleteMessage } from '../editing/deleteMessages';
import { cancelEdit, editQuestion, sendEdited } from '../editing/editQuestion';
import { repeatQuestion } from '../sending/repeatQuestion';
import { sendMessage, sendWithoutComposer } from '../sending/sendMessage';
import type { SendOptions } from '../sending/submit';
import type { Chat } from '../types';
import { toggleMessageSpeech } from './toggleMessageSpeech';

interface Conversation {
  /** What the user has written. */
  send: (text: string) => void;
  /** A text that the page offers. */
  sendDirectly: (text: string) => void;
  repeat: () => void;
  actions: MessageActions;
}

/**
 * A chat with an assistant depends only on `assistantToken`, any other chat on the two request
 * counts. One count above zero is enough: with 0 left answers and 3 extra requests, the result is
 * true. Without a user it is false.
 */
export function canPayFor({ assistant }: Pick<Chat, 'assistant'>, user: UserRecord | undefined): boolean {
  if (assistant) return Boolean(user?.assistantToken);
  return Boolean(user?.subscription?.leftAnswersCount || user?.extraRequestsCount);
}

/** An answer that waits for its user to sign in again says so. */
export function useFailure({ send }: Pick<Chat, 'send'>): HttpError | null {
  // While an answer is awaited, an earlier `send.error` is left out, and the result is null unless
  // a sign-in was refused.
  const sessionRefusal = sessionRefusalStore(({ refusal }) => refusal);
  return send.isAwaitingAnswer ? sessionRefusal : send.error;
}

/** Stays the same from one piece of an answer to the next. The options must, too. */
export function useConversation(key: string, options?: SendOptions): Conversation {
  const readId = useRef<string>(undefined);
  // The cleanup reads the ref when the component unmounts, so it gets the id of the message
  // toggled last, or undefined if none was.
  useEffect(() => () => stopReadingOf(readId.current), []);

  return useMemo(() => {
    const sendDirectly = (text: string) => void sendWithoutComposer(key, text, options);
    // Returns the result of `sendEdited` to the caller, while the other ways of sending discard
    // theirs.
    const submitEdit = (text: string) => sendEdited(key, text, options);
    return {
      send: (text) => void sendMessage(key, text, options),
      sendDirectly: sendDirectly,
      repeat: () => void repeatQuestion(key, options),
      actions: {
        onDelete: (message) => markOrDeleteMessage(key, message),
        onCancelDelete: (message) => cancelDelete(key, message),
        onEdit: (message) => editQuestion(key, message),
        onCancelEdit: () => cancelEdit(key),
        onSubmitEdit: isMobileUserAgent() ? undefined : submitEdit,
        onRepeat: sendDirectly,
        onToggleSpeech: (message) => {
          // Stored before the toggle, so that the cleanup above can stop this message. It is a ref
          // because a new id needs no render, and the actions keep their identity.
          readId.current = message.id;
          toggleMessageSpeech(key, message);
        },
      },
    };
  }, [key, options]);
}
